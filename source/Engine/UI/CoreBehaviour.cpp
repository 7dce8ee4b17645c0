/*
 * Gives components access to the blockade service, to wait for the app or to hold a blockade.
 */
#include "Engine/UI/CoreBehaviour.h"

#include "Engine/Services/BlockadeService.h"
#include "Engine/Services/Services.h"

namespace Norvex {

BlockadeService &CoreBehaviour::Blockade() { return *Services::Blockade(); }

void CoreBehaviour::WhenAppIsInitialized(Action action) {
    Blockade().WhenNotBlocked(BlockadeType::AppInitialized, std::move(action));
}

void CoreBehaviour::Block(BlockadeType type, const std::string &name) {
    // Tokens are kept by name, so a second call with the same name does nothing, even for another
    // type.
    std::unique_ptr<BlockadeToken> &token = blockadeTokens[name];
    if (token)
        return;
    token = std::make_unique<TypedBlockadeToken<BlockadeType>>(this, type);
    Blockade().Add(*token);
}

}
