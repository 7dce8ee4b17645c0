#pragma once

#include "Hostside/Scene/Component.h"
#include "Hostside/Scene/EventList.h"
#include "Hostside/Window/KeyCode.h"

namespace Norvex {

// Runs calls that designers have set, when a key is pressed, for tools.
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
