#pragma once

#include "Engine/Services/BlockadeToken.h"
#include "Hostside/Scene/Component.h"

#include <map>
#include <memory>
#include <string>

namespace Norvex {

class BlockadeService;

// The base class of the engine library's scene components. A component can block flows, such as popups. Blockades that
// it hasn't ended itself end when it is destroyed.
class CoreBehaviour : public Component {
public:
    ~CoreBehaviour() override;

protected:
    static BlockadeService &Blockade();
    void WhenAppIsInitialized(Action action);

    // Blocks flows until the name is unblocked. Does nothing if the name is in use already. The default name is that of
    // the type.
    void Block(BlockadeType type) { Block(type, NameOf(type)); }
    void Block(BlockadeType type, const std::string &name);
    void Unblock(BlockadeType type) { Unblock(NameOf(type)); }
    void Unblock(const std::string &name);
    void RemoveAllBlockadeTokens();

    void OnDestroyed() override { RemoveAllBlockadeTokens(); }

private:
    std::map<std::string, std::unique_ptr<BlockadeToken>> blockadeTokens;
};

}
