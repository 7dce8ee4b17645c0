#pragma once

#include "Hostside/Scene/Component.h"
#include "Hostside/Scene/EventList.h"
#include "Hostside/Window/KeyCode.h"

namespace Norvex {

// Lets designers wire calls to keys, for tools.
class KeyboardEvent final : public Component {
public:
    struct Key {
        // For designers.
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
