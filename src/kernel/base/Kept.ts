/**
 * What pages are given and keep. Vue and its kin put a stand-in before each object that a component holds,
 * which is another object to whoever compares them; this mark keeps them from it.
 */
export class Kept {
  get __v_skip(): true {
    return true
  }
}
