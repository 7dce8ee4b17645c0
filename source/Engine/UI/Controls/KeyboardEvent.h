#pragma once

#include "Hostside/Scene/Component.h"
#include "Hostside/Scene/EventList.h"
#include "Hostside/Window/KeyCode.h"

namespace Norvex {

// Runs the calls that designers have set for a key when it is pressed or released. Meant for tools.
class KeyboardEvent final : public Component {
public:
    struct Key {
        // Only a label for designers.
        std::string name;
        KeyCode keyCode = KeyCode::None;
        EventList onDown;
        EventList onUp;

        static void Describe(TypeDescription<Key> type);
    };

    std::vector<Key> keys;

    static void Describe(TypeDescription<KeyboardEvent> type);

private:
    void OnUpdate() override;
};

}
