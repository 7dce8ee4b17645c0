#pragma once

#include "Game/EventKit/Components/ScriptableStartGemModelValidator.h"
#include "Game/EventKit/Pvp/GemPvpStandardizedEventLayer.h"

namespace Tarrowby {

class LeaderboardEventGemPvpModel;
class ProgressCoordinatorSelectorComponent;

// What decides how the player sees a ranking, and when it may begin. In a template the layer comes before the
// prerequisite.

class LeaderboardEventGemPvpStandardizedEventLayer final : public GemPvpStandardizedEventLayer {
public:
    bool MustPopOnActivate() const override;

    static void Describe(TypeDescription<LeaderboardEventGemPvpStandardizedEventLayer> type);

protected:
    std::optional<Norvex::PlayerFacingStates> CalculatePlayerFacingState() const override;
};

// Counts what has to be done before the ranking opens, as soon as it can. After a restart it begins anew.
class LeaderboardEventGemPvpPrerequisiteComponent final : public DataAsset, public Norvex::IEventModelHolder {
public:
    Norvex::IEventModel *EventModel() const override;
    void SetEventModel(Norvex::IEventModel *newModel) override;

    // Unless it does so already, or can't open yet.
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

// It begins once that is done, and only once.
class ScriptableStartLeaderboardEventGemPvpValidator final : public ScriptableStartGemModelValidator {
public:
    bool IsDataValid(const StartGemModelContext &context) override;
    static void Describe(TypeDescription<ScriptableStartLeaderboardEventGemPvpValidator> type);
};

// That of the contest for super rainbow cakes may wait for their portal.
class RainbowCakeLeaderboardStartValidator final : public ScriptableStartGemModelValidator {
public:
    bool IsDataValid(const StartGemModelContext &context) override;
    static void Describe(TypeDescription<RainbowCakeLeaderboardStartValidator> type);
};

}
