#include "Engine/UI/Binding/CoreBehaviour.h"

#include "Engine/Services/BlockadeService.h"
#include "Engine/Services/Services.h"

namespace Norvex {

CoreBehaviour::~CoreBehaviour() = default;

BlockadeService &CoreBehaviour::Blockade() { return *Services::Blockade(); }

void CoreBehaviour::WhenAppIsInitialized(Action action) {
    Blockade().WhenNotBlocked(BlockadeType::AppInitialized, std::move(action));
}

void CoreBehaviour::Block(BlockadeType type, const std::string &name) {
    std::unique_ptr<BlockadeToken> &token = blockadeTokens[name];
    if (token)
        return;
    token = std::make_unique<TypedBlockadeToken<BlockadeType>>(this, type);
    Blockade().Add(*token);
}

// Takes the token out of the map before it is destroyed, since handlers of the blockade's end may call Block or
// Unblock.
void CoreBehaviour::Unblock(const std::string &name) { const auto ended = blockadeTokens.extract(name); }

void CoreBehaviour::RemoveAllBlockadeTokens() { const auto ended = std::exchange(blockadeTokens, {}); }

}
