const size = { width: 400, height: 300 }

import('../src/player/kvxLoad')
  .then(({ kvxLoad }) => kvxLoad('kvxPlayer', size, { isEditable: false, figRef: 'fig9' }))
  .catch(console.error)
