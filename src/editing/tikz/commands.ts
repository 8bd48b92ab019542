/**
 * Vocabulary for writing a formula in LaTeX: which commands and environments are known, and what
 * stands in for some of them. The sets are built once at load from text split at blanks and line
 * breaks, so order and wrapping mean nothing and a repeated word counts once; without the trim, an
 * empty name would get in. Names carry no backslash and their case matters, as `Im` and `im`
 * differ. Membership alone does not settle the spelling: `lt` is among the commands, yet
 * `otherNames` turns it into `<`. The text commands are a smaller choice from the same list, so a
 * word added there belongs in both.
 */
const names = (text: string): ReadonlySet<string> => new Set(text.trim().split(/\s+/))

/**
 * The commands that the page's typesetter and LaTeX both have, but for links and what names an
 * environment. None of them reads a file or makes a command out of words.
 */
export const commands = names(`
  AA above abovewithdelims acute aleph allowbreak alpha amalg And angle approx approxeq arccos
  arcsin arctan arg Arrowvert arrowvert ast asymp atop atopwithdelims backepsilon backprime
  backsim backsimeq backslash bar barwedge Bbb Bbbk bcancel because beta beth between bf Big big
  bigcap bigcirc bigcup Bigg bigg Biggl biggl Biggm biggm Biggr biggr Bigl bigl Bigm bigm bigodot
  bigoplus bigotimes Bigr bigr bigsqcup bigstar bigtriangledown bigtriangleup biguplus bigvee
  bigwedge binom blacklozenge blacksquare blacktriangle blacktriangledown blacktriangleleft
  blacktriangleright bmod boldsymbol bot bowtie Box boxdot boxed boxminus boxplus boxtimes Bra bra
  brace bracevert brack Braket braket break breve buildrel bullet Bumpeq bumpeq cal cancel
  cancelto Cap cap cdot cdotp cdots ce cellcolor centerdot cfrac char check checkmark Chi chi
  choose circ circeq circlearrowleft circlearrowright circledast circledcirc circleddash circledR
  circledS clubsuit colon color colorbox columncolor complement cong coprod cos cosh cot coth cr
  csc Cup cup curlyeqprec curlyeqsucc curlyvee curlywedge curvearrowleft curvearrowright dagger
  daleth dashleftarrow dashrightarrow dashv dbinom ddagger ddddot dddot ddot ddots definecolor deg
  Delta delta det dfrac diagdown diagup Diamond diamond diamondsuit digamma dim displaystyle div
  divideontimes dot Doteq doteq doteqdot dotplus dots dotsb dotsc dotsi dotsm dotso doublebarwedge
  doublecap doublecup Downarrow downarrow downdownarrows downharpoonleft downharpoonright ell emph
  emptyset enspace epsilon eqcirc eqsim eqslantgtr eqslantless equiv eta eth exists exp
  fallingdotseq fbox fcolorbox Finv flat footnotesize forall frac frak framebox frown Game Gamma
  gamma gcd ge genfrac geq geqq geqslant gets gg ggg gggtr gimel gnapprox gneq gneqq gnsim
  goodbreak grave gt gtrapprox gtrdot gtreqless gtreqqless gtrless gtrsim gvertneqq hat hbar hbox
  hdashline heartsuit hfil hfill hline hom hookleftarrow hookrightarrow hphantom hsize hskip
  hslash hspace Huge huge idotsint iff iiiint iiint iint Im imath impliedby implies in inf infty
  injlim int intercal intop iota it jmath Join kappa ker kern Ket ket Lambda lambda land langle
  LARGE Large large LaTeX lbrace lbrack lceil ldotp ldots le leadsto left Leftarrow leftarrow
  leftarrowtail leftharpoondown leftharpoonup leftleftarrows Leftrightarrow leftrightarrow
  leftrightarrows leftrightharpoons leftrightsquigarrow leftroot leftthreetimes leq leqq leqslant
  lessapprox lessdot lesseqgtr lesseqqgtr lessgtr lesssim lfloor lg lgroup lhd lim liminf limits
  limsup ll llap llcorner Lleftarrow lll llless lmoustache ln lnapprox lneq lneqq lnot lnsim log
  Longleftarrow longleftarrow Longleftrightarrow longleftrightarrow longmapsto Longrightarrow
  longrightarrow looparrowleft looparrowright lor lower lozenge lrcorner Lsh lt ltimes lVert lvert
  lvertneqq makebox maltese mapsto mathbb mathbbm mathbf mathbin mathcal mathchoice mathclose
  mathds mathfrak mathinner mathit mathnormal mathop mathopen mathord mathpunct mathrel mathring
  mathrm mathscr mathsf mathstrut mathtt mathup max mbox measuredangle mho mid middle min mit
  mkern mod models moveleft moveright mp mskip mspace mu multimap nabla natural ncong ne nearrow
  neg negmedspace negthickspace negthinspace neq newline nexists ngeq ngeqq ngeqslant ngtr ni
  nLeftarrow nleftarrow nLeftrightarrow nleftrightarrow nleq nleqq nleqslant nless nmid nobreak
  nobreakspace nolimits nonscript nonumber normalsize not notag notin nparallel nprec npreceq
  nRightarrow nrightarrow nshortmid nshortparallel nsim nsubseteq nsubseteqq nsucc nsucceq
  nsupseteq nsupseteqq ntriangleleft ntrianglelefteq ntriangleright ntrianglerighteq nu nVDash
  nVdash nvDash nvdash nwarrow odot oint ointop Omega omega omicron ominus operatorname oplus
  oslash otimes over overbrace overleftarrow overleftrightarrow overline overparen overrightarrow
  overset overunderset overwithdelims owns parallel parbox partial perp phantom Phi phi Pi pi
  pitchfork pm pmb pmod pod Pr prec precapprox preccurlyeq preceq precnapprox precneqq precnsim
  precsim prime prod projlim propto Psi psi pu qquad quad raise rangle rbrace rbrack rceil Re
  restriction rfloor rgroup rhd rho right Rightarrow rightarrow rightarrowtail rightharpoondown
  rightharpoonup rightleftarrows rightleftharpoons rightrightarrows rightsquigarrow
  rightthreetimes risingdotseq rlap rm rmoustache root rowcolor Rrightarrow Rsh rtimes rule rVert
  rvert S scriptscriptstyle scriptsize scriptstyle searrow sec Set set setminus sf sharp shortmid
  shortparallel shoveleft shoveright sideset Sigma sigma sim simeq sin sinh skew small smallfrown
  smallint smallsetminus smallsmile smash smile spadesuit sphericalangle sqcap sqcup sqrt sqsubset
  sqsubseteq sqsupset sqsupseteq square stackrel star strut Subset subset subseteq subseteqq
  subsetneq subsetneqq substack succ succapprox succcurlyeq succeq succnapprox succneqq succnsim
  succsim sum sup Supset supset supseteq supseteqq supsetneq supsetneqq surd swarrow tag tan tanh
  tau tbinom TeX text textbf textcolor textit textnormal textrm textsf textstyle texttt textup
  tfrac therefore Theta theta thickapprox thicksim thinspace tilde times tiny to top triangle
  triangledown triangleleft trianglelefteq triangleq triangleright trianglerighteq tt
  twoheadleftarrow twoheadrightarrow u ulcorner underbrace underleftarrow underleftrightarrow
  underline underparen underrightarrow underset unlhd unrhd Uparrow uparrow Updownarrow
  updownarrow upharpoonleft upharpoonright uplus uproot Upsilon upsilon upuparrows urcorner v
  varDelta varepsilon varGamma varinjlim varkappa varLambda varliminf varlimsup varnothing
  varOmega varPhi varphi varPi varpi varprojlim varpropto varPsi varrho varSigma varsigma
  varsubsetneq varsubsetneqq varsupsetneq varsupsetneqq varTheta vartheta vartriangle
  vartriangleleft vartriangleright varUpsilon varXi vbox vcenter Vdash vDash vdash vdots vec vee
  veebar Vert vert vphantom vtop Vvdash wedge widehat widetilde wp wr xcancel Xi xi xleftarrow
  xrightarrow yen zeta
`)

/** Those that texts within formulas can have; others leave LaTeX without a way on. */
export const textCommands = names(`
  AA bf char color colorbox dagger ddagger emph enspace fcolorbox footnotesize hphantom hskip hspace Huge
  huge it kern LARGE Large large ldots llap negthinspace normalsize phantom qquad quad rlap rm rule S
  scriptsize sf small smash textbf textcolor textit textnormal textrm textsf texttt textup thinspace tiny
  tt u underline v vphantom
`)

/**
 * Environments that can stand inside a formula that is already open, in contrast to the keys of
 * `displays`, which open one themselves. The two tables depend on each other: whatever `displays`
 * gives as a replacement has to be a member here. For instance, `multline` is not in this set, but
 * `displays` maps it to `gathered`, which is; taking `gathered` out would leave five display names
 * pointing to something this set does not know. Case tells members apart: `bmatrix` draws square
 * brackets and `Bmatrix` braces, `vmatrix` single bars and `Vmatrix` double ones, so a lookup must
 * not change the case of a name.
 */
export const environments = names(`
  Bmatrix Vmatrix aligned alignedat array bmatrix cases gathered matrix pmatrix smallmatrix
  split subarray vmatrix
`)

/** LaTeX has these beside other formulas only: what does the same inside one. */
export const displays: ReadonlyMap<string, string> = new Map(
  Object.entries({
    aligned: 'align eqnarray flalign indentalign',
    alignedat: 'alignat xalignat xxalignat',
    gathered: 'displaymath equation gather math multline',
  }).flatMap(([inside, others]) => others.split(' ').map(name => [name, inside] as const)),
)

/** What LaTeX calls by another name. */
export const otherNames: ReadonlyMap<string, string> = new Map([
  ['lt', '<'],
  ['gt', '>'],
  ['omicron', 'o'],
  ['mathup', '\\mathrm'],
  ['overparen', '\\overset{\\frown}'],
  ['underparen', '\\underset{\\smile}'],
  ['pu', '\\ce'],
  ['mathds', '\\mathbb'],
  ['mathbbm', '\\mathbb'],
])
