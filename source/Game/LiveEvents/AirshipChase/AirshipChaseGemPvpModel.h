#pragma once

#include "Game/EventKit/Gem/AbstractGemModel.h"
#include "Game/EventKit/Pvp/GemPvpRanking.h"
#include "Game/EventKit/Pvp/GemPvpStandardizedEventLayer.h"
#include "Game/EventKit/Pvp/GemPvpTracking.h"
#include "Game/EventKit/Pvp/IBasicPVPModel.h"
#include "Game/LiveEvents/AirshipChase/IAirshipChase.h"
#include "Game/Store/IPurchaseContext.h"

namespace Tarrowby {

class AirshipChaseGemPvpLeaderboardComponent;
class ProgressCoordinatorSelectorComponent;

// The airship race as a user event: each win moves the player's airship on, and the live-event servers pay by the final
// place. In a run of the type Day, only wins at the first attempt count.
class AirshipChaseGemPvpModel final : public AbstractGemModel,
                                      public virtual IAirshipChase,
                                      public IAlternateSourceID,
                                      public IGemPvpContest {
public:
    void Initialize(UserEvent userEvent) override;
    void Activate() override;
    void Refresh() override;
    void Dispose() override;
    bool IsActive() const override;
    FeaturedEventType IsFeatured() const override { return FeaturedEventType::Badge; }
    std::string AlternateID() const override { return GemUserEvent()->Id; }

    // "Night" or "1" stands for Night, anything else for Day.
    std::string RunTypeString() const { return ConfigData<std::string>("runType", "Day"); }
    AirshipChaseRunType RunType() const override;
    std::string ProgressCoordinatorId() const override;
    const GemPvpRanking *Ranking() const override;

    bool ForceClaim() const { return ConfigData<bool>("forceClaim", false); }
    bool IsForceClaimActive() const;
    // Does nothing, and calls neither callback, before the event is completed.
    void ClaimFinalRewards(Action success, Action fail);

    AirshipChaseGemPvpLeaderboardComponent *Leaderboard() const;

    static void Describe(TypeDescription<AirshipChaseGemPvpModel> type);

protected:
    void InitializeComponents() override;

private:
    void InitializeProgressCoordinatorSelector();
    void OnScoreUpdateCallback(int32_t updatedScore);
    // Starts the event for a player who has played a level without opening the event's popup.
    void MarkAsStarted();
    void RegenerateLeaderboard();
    void TrackProgress();

    bool initializedComponents = false;
};

// A member of the group: how he stands, and how he stood before his last move.
struct AirshipChaseGemPvpWrapperData {
    IBasicPVPModel::UserData curData;
    IBasicPVPModel::UserData prevData;
};

class AirshipChaseGemPvpLeaderboardComponent final : public DataAsset, public Norvex::IEventModelHolder {
public:
    using Wrappers = std::vector<AirshipChaseGemPvpWrapperData>;

    Norvex::IEventModel *EventModel() const override { return model; }
    void SetEventModel(Norvex::IEventModel *newModel) override;
    void Initialize();

    // Returns the group's members, ordered by place; empty while there is no group.
    Wrappers GenerateAndSortNewLeaderboard();
    // Fills the list with the group's members. Returns false if there are none.
    bool TryGetLeaderboardList(Wrappers &list);
    std::optional<AirshipChaseGemPvpWrapperData> GetLocalUserWrapperData() const;
    // Changes whenever anybody has moved.
    int32_t LeaderboardVersion() const { return ranking.Version(); }
    const GemPvpRanking &Ranking() const { return ranking; }

    static void Describe(TypeDescription<AirshipChaseGemPvpLeaderboardComponent> type);

private:
    AirshipChaseGemPvpWrapperData WrapperOf(const GemPvpRanking::Member &member) const;
    Wrappers All() const;

    AirshipChaseGemPvpModel *model = nullptr;
    GemPvpRanking ranking{{.countsAllMoves = true,
                           .tellsOfMissingScores = true,
                           .groupName = "AirshipChaseGemPvpLeaderboardComponent",
                           .componentName = "AirshipChaseGemPvpLeaderboardComponent"}};
};

class AirshipChaseGemPvpStandardizedEventLayer final : public GemPvpStandardizedEventLayer {
public:
    // True until the player has seen one of the event's popups, even if playing a level has let him join already.
    bool MustPopOnActivate() const override;
    void MarkAsKnown() override;
    int32_t LevelsToTerminate() const override { return Setting<int32_t>("levelsToTerminate"); }
    int64_t TimeToTerminateMax() const override { return Setting<int64_t>("timeToTerminateMax"); }
    int64_t TimeToTerminateInPlay() const override { return Setting<int64_t>("timeToTerminateInPlay"); }

    static void Describe(TypeDescription<AirshipChaseGemPvpStandardizedEventLayer> type);

protected:
    std::optional<Norvex::PlayerFacingStates> CalculatePlayerFacingState() const override;

private:
    static constexpr std::string_view KNOWN = "isKnown";
};

}
