#pragma once

#include "Game/Player/StateComponent.h"

#include "Engine/State/IUserStateService.h"

namespace Tarrowby {

// Which tutorials the player has been through. It is part of his state, so it follows him to other devices.
class Tutorials final : public StateComponent, public Norvex::ITutorials {
public:
    Tutorials() : StateComponent("tutorials") {}
    // Takes over the tutorials that an earlier version of the game kept on this device.
    void Initialize() override;

    bool operator[](std::string_view name) const { return ReadStored<bool>(dict, name, false, IfMissing::WriteBack); }
    void SetCompleted(std::string_view name, bool isCompleted) const { Set(name, isCompleted); }

    bool HasCompleted(const std::string &name) const override { return (*this)[name]; }
    void MarkCompleted(const std::string &name) override { SetCompleted(name, true); }
    void ResetCompletion(const std::string &name) override { SetCompleted(name, false); }
    void Reset() override { ClearDictionary(); }
};

}
