#pragma once

#include "MatchGame/Levels/AbstractsConfig.h"
#include "MatchGame/Mechanics/Mechanic.h"

namespace Tarrowby {

// Has to be among a board's definitions for the board to have climbers.
class ClimberConfigDefinition : public MatchGame::AbstractMechanicsConfigDefinition {
public:
    // How many of the climbers in the board's layout stay when the level begins.
    int32_t numStart = 0;
    int32_t maxActive = 0;
    // The number of moves from one new climber to the next; 0 for a new one whenever there is room.
    int32_t spawnInterval = 0;
    static void Describe(TypeDescription<ClimberConfigDefinition> type);
};

struct ClimberSettings : MatchGame::MechanicSettings {
    Ref<MatchGame::BlockDefinition> climberBlockDefinition;
    // The block that a climber becomes at the top, and the plain piece that becomes a climber. Surplus climbers turn
    // into plain pieces at the start.
    Ref<MatchGame::BlockDefinition> spawnOutBlockDefinition;
    Ref<MatchGame::BlockDefinition> defaultBlockDefinition;
    // Shown where a climber comes or goes.
    Ref<Norvex::View> effectView;
    // Seconds.
    float swapDuration = 0.2f;
    Ref<Norvex::AnimatorViewParameter> animClimb;
    // -1 plays no sound.
    int32_t spawnSoundIndex = -1;
    static void Describe(TypeDescription<ClimberSettings> type);
};

struct ClimberState {
    struct SpawnPosition {
        Vector2Int gridKey;
        int32_t variantIndex;
    };

    const ClimberConfigDefinition *config = nullptr;
    // Where the board's layout has climbers.
    std::vector<SpawnPosition> spawnPositions;
    int32_t move = 0;
};

// Coloured pieces that trade places with the piece above them, until they leave the board at its top.
class Climber final : public MatchGame::MechanicOf<ClimberSettings, ClimberState>,
                      public MatchGame::Mechanic::IMoveIncrementObserver {
public:
    using MechanicOf::MechanicOf;

    void Initialize() override;
    void Finalize(MatchGame::Queue &queue) override;
    bool Apply(MatchGame::Queue &queue) override;
    void OnMoveIncrement(MatchGame::Queue &) override { state.move += isEnabled; }

private:
    void GatherClimbers();
    // Shows the climbers' next swaps only after all earlier changes. The views must have come to rest, since a swap
    // exchanges their current positions.
    void ShowAfterEarlierChanges(MatchGame::Queue &queue);
    // Moves the climber up. Returns false if it has left the board.
    bool Climb(MatchGame::BlockModel &climber, MatchGame::Queue &queue);
    bool Spawn(MatchGame::Queue &queue);
    bool CanBecomeClimber(MatchGame::BlockModel &block) const;
    void Replace(const MatchGame::BlockModel &old, MatchGame::BlockModel &block, MatchGame::Queue &queue);

    MatchGame::Blocks activeClimbers;
    uint32_t shownIteration = 0;
};

}
