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

// The airships by night: each win of the player carries his airship on, and the live-event servers pay by the final
// place. A day run of the same kind counts only wins at the first attempt.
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

    // "Day" or "Night"; anything else is a day.
    std::string RunTypeString() const { return ConfigData<std::string>("runType", "Day"); }
    AirshipChaseRunType RunType() const override;
    std::string ProgressCoordinatorId() const override;
    const GemPvpRanking *Ranking() const override;

    bool ForceClaim() const { return ConfigData<bool>("forceClaim", false); }
    bool IsForceClaimActive() const;
    // Does nothing, and calls nobody, before the event is completed.
    void ClaimFinalRewards(Action success, Action fail);

    AirshipChaseGemPvpLeaderboardComponent *Leaderboard() const;

    static void Describe(TypeDescription<AirshipChaseGemPvpModel> type);

protected:
    void InitializeComponents() override;

private:
    void InitializeProgressCoordinatorSelector();
    void OnScoreUpdateCallback(int32_t updatedScore);
    // Who plays without having opened it has begun, too.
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

    // The first comes first. Empty while there is no group.
    Wrappers GenerateAndSortNewLeaderboard();
    // As they were last. False for none.
    bool TryGetLeaderboardList(Wrappers &list);
    std::optional<AirshipChaseGemPvpWrapperData> GetLocalUserWrapperData() const;
    // Another one whenever anybody has moved.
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
    // Until the player knows of it: he may have been let in by a level.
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
