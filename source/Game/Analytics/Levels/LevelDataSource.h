#pragma once

#include "Game/Analytics/Levels/LevelDataProviders.h"
#include "Game/Store/IPurchaseDataSource.h"

#include "Engine/Analytics/AnalyticsDataSource.h"
#include "Engine/LiveEvents/ITimeboxService.h"

namespace Tarrowby {

// The analytics fields about levels and rounds. Most mean something only while the player is in a level.
class LevelDataSource final : public Norvex::AnalyticsDataSource, public IPurchaseDataSource {
public:
    enum class LevelDifficultyEnum : int32_t { Normal, Hard, Extreme };

    LevelDataSource();
    static void Describe(TypeDescription<LevelDataSource> type);

    static bool InLevel();
    // Returns the provider for where the player is: in a level, in the popup before it, or elsewhere.
    const ILevelDataProvider &GetProvider() const;

    int32_t LevelCD() const override;
    Value RoomID() const override { return GetProvider().RoomID(); }
    std::optional<int32_t> RoundID() const override { return GetProvider().Round(); }
    Kelvane::StorekitSdk::StorekitItemDetails DetailsOf(const Norvex::RewardModel &reward) const override;

private:
    // Adds a field, which may have several names. Its value comes from GetProvider()'s function `Question`.
    // ProvideOfRound does the same for fields that can only be reported with a RoundEndEvent.
    template <auto Question>
    void ProvideOfLevel(Names names) {
        Provide(names, [this] { return (GetProvider().*Question)(); });
    }
    template <auto Question>
    void ProvideOfRound(Names names) {
        Provide(names, [this](const RoundEndEvent &) { return (GetProvider().*Question)(); });
    }

    void ProvideProgress();
    void ProvideRound();
    void ProvideBoard();
    void ProvideTuning();
    void ProvideRanking();
    // The boosters with which the level has begun.
    List PgbArray();
    static Dictionary LevelMoveDeltas();

    PreLevelDataProvider preLevelProvider;
    InLevelDataProvider inLevelProvider;
    OutOfLevelDataProvider outOfLevelProvider;
    Norvex::ITimeboxService::Timebox unlimitedLivesEvent;
};

}
