#pragma once

#include "Game/Configuration/Tuning/StateDeltasConfig.h"

#include "Engine/Assets/GameCommandManager.h"
#include "Engine/Services/Bootable.h"

// The changes that the live configuration makes to the player's state. It also limits how often each is applied.
namespace Tarrowby {

class StateDeltaGameCommandAdapter : public Norvex::AbstractGameCommandAdapter {
public:
    static Dictionary State();
    // Gathers the deltas whose conditions hold, however often they have been applied. Returns whether there are any.
    virtual bool Check();
    const std::vector<StateDelta> &Deltas() const { return deltas; }
    // Applies the gathered deltas in order. A "set" or "del" that fails throws, and so ends the run.
    void ProcessCommands();

    static void Describe(TypeDescription<StateDeltaGameCommandAdapter> type);

private:
    static bool IsValid(const StateDelta &delta);
    static void Execute(const StateDelta &delta);

    std::vector<StateDelta> deltas;
};

// Applies the deltas when the game starts.
class StateDeltaBootable final : public Norvex::AbstractBootableObject {
public:
    void Initialize() override;
    static void Describe(TypeDescription<StateDeltaBootable> type);
};

}
