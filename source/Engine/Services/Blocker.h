#pragma once

#include "Engine/Services/BlockadeToken.h"
#include "Foundation/Describe.h"
#include "Hostside/Scene/Component.h"

#include <memory>

namespace Norvex {

// Puts up a blockade, such as while an overlay is visible: from Block until Unblock, or until the component is
// destroyed.
class Blocker : public Component {
public:
    void Block();
    void Unblock();
    bool Blocking() const { return blocking; }
    TypedBlockadeToken<Norvex::BlockadeType> &BlockadeToken();

    static void Describe(TypeDescription<Blocker> type);

protected:
    void OnDestroyed() override { Unblock(); }

private:
    BlockadeType blockadeType = BlockadeType::None;
    std::unique_ptr<TypedBlockadeToken<BlockadeType>> token;
    bool blocking = false;
};

// A Blocker that designers can add to scene objects.
class BlockadeTypeBlocker : public Blocker {
public:
    static void Describe(TypeDescription<BlockadeTypeBlocker> type);
};

}
