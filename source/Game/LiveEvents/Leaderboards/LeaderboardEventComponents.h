#pragma once

#include "Game/EventKit/Components/ScriptableStartGemModelValidator.h"
#include "Game/EventKit/Pvp/GemPvpStandardizedEventLayer.h"

namespace Tarrowby {

class LeaderboardEventGemPvpModel;
class ProgressCoordinatorSelectorComponent;

// The components of a ranking event. The first is always needed: without it, progress towards the event's prerequisite
// isn't counted.

class LeaderboardEventGemPvpStandardizedEventLayer final : public GemPvpStandardizedEventLayer {
public:
    bool MustPopOnActivate() const override;

    static void Describe(TypeDescription<LeaderboardEventGemPvpStandardizedEventLayer> type);

protected:
    std::optional<Norvex::PlayerFacingStates> CalculatePlayerFacingState() const override;
};

// Counts what the player has to do before the ranking opens. The count isn't saved: each start of the game begins at 0.
class LeaderboardEventGemPvpPrerequisiteComponent final : public DataAsset, public Norvex::IEventModelHolder {
public:
    Norvex::IEventModel *EventModel() const override;
    void SetEventModel(Norvex::IEventModel *newModel) override;

    // Does nothing if the component counts already, or if the ranking can't open yet.
    void StartCounting();
    int32_t CachedPrerequisiteScore() const { return cachedPrerequisiteScore; }
    ProgressCoordinatorSelectorComponent *PrerequisiteProgressCoordinatorSelector() const;

    static void Describe(TypeDescription<LeaderboardEventGemPvpPrerequisiteComponent> type);

private:
    void OnSessionScoreUpdateReceived(int32_t score);

    Ref<ProgressCoordinatorSelectorComponent> prerequisiteProgressCoordinatorSelector;
    LeaderboardEventGemPvpModel *model = nullptr;
    int32_t cachedPrerequisiteScore = 0;
    bool isCounting = false;
};

// Lets a ranking begin once its prerequisite is fulfilled, unless it has begun before.
class ScriptableStartLeaderboardEventGemPvpValidator final : public ScriptableStartGemModelValidator {
public:
    bool IsDataValid(const StartGemModelContext &context) override;
    static void Describe(TypeDescription<ScriptableStartLeaderboardEventGemPvpValidator> type);
};

// Lets the contest for super rainbow cakes begin, unless it has begun before. With startEventOnSRCUnlock it waits until
// the portal of these cakes is unlocked.
class RainbowCakeLeaderboardStartValidator final : public ScriptableStartGemModelValidator {
public:
    bool IsDataValid(const StartGemModelContext &context) override;
    static void Describe(TypeDescription<RainbowCakeLeaderboardStartValidator> type);
};

}
