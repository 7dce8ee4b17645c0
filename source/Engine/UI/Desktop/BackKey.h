#pragma once

#include "Hostside/Scene/Component.h"
#include "Hostside/Scene/EventList.h"

namespace Norvex {

// For a tool that covers a running program: while the tool is visible, it alone gets the escape key. The key first
// closes what is open within the tool, such as a list of choices, and then goes back.
class BackKey final : public Component {
public:
    static void Describe(TypeDescription<BackKey> type);

protected:
    void OnCreated() override;

private:
    void OnInput();

    EventList onBack;
};

}
