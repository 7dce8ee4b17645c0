#pragma once

#include "Game/Player/StateComponent.h"

namespace Tarrowby {

// The settings that follow the player to other devices, by their names, such as "selectedAnimationSpeed".
class GameSettings final : public StateComponent {
public:
    GameSettings() : StateComponent("gameSettings") {}

    template <typename T>
    T Get(std::string_view key, StoredArgument<T> defaultValue) const {
        return ReadStored<T>(dict, key, defaultValue, IfMissing::WriteBack);
    }
    // Sends a GameSettingChanged, unless the key holds this very list or dictionary already. Equal numbers and texts
    // are announced, too.
    void Set(std::string_view key, const Value &value) const;
};

}
