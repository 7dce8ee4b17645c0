/*
 * Ties a blockade to a component through one token, which is made on demand, handed to the
 * blockade service and destroyed to lift the blockade.
 */
#include "Engine/Services/Blocker.h"

#include "Engine/Services/BlockadeService.h"
#include "Engine/Services/Services.h"

namespace Norvex {

TypedBlockadeToken<BlockadeType> &Blocker::BlockadeToken() {
    // A changed blockadeType doesn't affect a blockade that is already up.
    if (!token || (!blocking && token->BlockadeType() != blockadeType))
        token = std::make_unique<TypedBlockadeToken<BlockadeType>>(this, blockadeType);
    return *token;
}

void Blocker::Block() {
    Services::Blockade()->Add(BlockadeToken());
    blocking = true;
}

void Blocker::Unblock() {
    // Cleared first, since destroying the token can send a stop event whose handlers may ask
    // Blocking.
    blocking = false;
    token.reset();
}

void Blocker::Describe(TypeDescription<Blocker> type) { type.Base<Component>().Fields<&Blocker::blockadeType>(); }
DESCRIBED_TYPE(Blocker, "Norvex.Blocker")

void BlockadeTypeBlocker::Describe(TypeDescription<BlockadeTypeBlocker> type) { type.Base<Blocker>(); }
DESCRIBED_TYPE(BlockadeTypeBlocker, "Norvex.BlockadeTypeBlocker")

}
