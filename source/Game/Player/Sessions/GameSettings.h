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
    // Stores the value and sends a GameSettingChanged, even if an equal number or text was stored before. Does nothing
    // if the value is the very list or dictionary that is already stored.
    void Set(std::string_view key, const Value &value) const;
};

}
