#pragma once

#include "Hostside/Scene/Component.h"
#include "Hostside/Scene/EventList.h"

namespace Norvex {

// On a tool that lies over a running program: the escape key is the tool's as long as it is shown, and nothing below it
// hears of the key. It closes what is open within the tool, such as a list of choices; then it goes back.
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
