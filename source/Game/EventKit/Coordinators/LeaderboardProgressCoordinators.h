#pragma once

#include "Game/EventKit/Coordinators/BreakerEffectProgressCoordinator.h"
#include "Game/EventKit/Coordinators/LeaderboardEventGemPvpProgressViewData.h"
#include "Game/EventKit/Coordinators/LevelResultProgressCoordinators.h"
#include "Game/EventKit/Coordinators/MultiplierWinStreakProgressCoordinator.h"

// The coordinators that count the player's points in rankings. They also have the texts and pictures that tell him what
// brings points.
namespace Tarrowby {

// The texts and pictures that explain to the player what counts in a ranking.
class ILeaderboardEventGemPvpProgressCoordinator {
public:
    virtual ~ILeaderboardEventGemPvpProgressCoordinator() = default;

    // The texts on the start popup. The first one says what the ranking is, the second one what the player still has to
    // do before he takes part.
    virtual std::string GetStartDescriptionText() const;
    virtual std::string GetStartPrerequisiteDescriptionText(int32_t prerequisiteRequirement) const = 0;
    // The text on the event's main popup.
    virtual std::string GetMepProgressDescriptionText() const = 0;
    // The texts on the page that explains the ranking.
    virtual std::string GetInfoContainerOneText() const;
    virtual std::string GetInfoContainerTwoText() const;
    virtual std::string GetInfoContainerThreeText() const;
    virtual std::string GetInfoContainerFourText() const { return {}; }
    // Null until it is loaded.
    virtual const LeaderboardEventGemPvpProgressViewData *TryGetViewData() const = 0;

protected:
    // Returns a text such as "Win 3 more levels". The two keys are for texts about one level and about several levels.
    static std::string PrerequisiteWins(int32_t requirement, int32_t scoreDelta, int32_t total, std::string_view oneKey,
                                        std::string_view severalKey);
};

namespace Detail {

// A coordinator that also has the pictures which show what counts in a ranking. They are loaded when it first gets its
// settings.
template <typename Coordinator>
class LeaderboardCoordinator : public Coordinator, public ILeaderboardEventGemPvpProgressCoordinator {
public:
    using Coordinator::SetData;
    void SetData(const BaseProgressCoordinatorDataContext &context) override {
        Coordinator::SetData(context);
        if (leaderboardEventGemPvpProgressViewData && !leaderboardEventGemPvpProgressViewData->IsLoaded())
            leaderboardEventGemPvpProgressViewData->Load();
    }
    const LeaderboardEventGemPvpProgressViewData *TryGetViewData() const override {
        const auto *data = leaderboardEventGemPvpProgressViewData.Get();
        return data && data->IsLoaded() ? data : nullptr;
    }

protected:
    Ref<LeaderboardEventGemPvpProgressViewData> leaderboardEventGemPvpProgressViewData;
};

}

class LeaderboardSimpleLevelWinProgressCoordinator final
    : public Detail::LeaderboardCoordinator<SimpleLevelWinProgressCoordinator> {
public:
    std::string GetStartPrerequisiteDescriptionText(int32_t prerequisiteRequirement) const override;
    std::string GetMepProgressDescriptionText() const override;
    static void Describe(TypeDescription<LeaderboardSimpleLevelWinProgressCoordinator> type);
};

class LeaderboardAttemptLevelWinProgressCoordinator final
    : public Detail::LeaderboardCoordinator<AttemptLevelWinProgressCoordinator> {
public:
    std::string GetStartPrerequisiteDescriptionText(int32_t prerequisiteRequirement) const override;
    std::string GetMepProgressDescriptionText() const override;
    static void Describe(TypeDescription<LeaderboardAttemptLevelWinProgressCoordinator> type);
};

class LeaderboardBonusLevelWinProgressCoordinator final
    : public Detail::LeaderboardCoordinator<BonusLevelWinProgressCoordinator> {
public:
    std::string GetStartPrerequisiteDescriptionText(int32_t) const override { return GetMepProgressDescriptionText(); }
    std::string GetMepProgressDescriptionText() const override;
    std::string GetInfoContainerFourText() const override;
    static void Describe(TypeDescription<LeaderboardBonusLevelWinProgressCoordinator> type);
};

// Also has the leaderboard's duration, and the timed reward that the player gets at its start, if any.
struct LeaderboardBreakerEffectProgressCoordinatorDataContext : BaseProgressCoordinatorDataContext {
    using BaseProgressCoordinatorDataContext::BaseProgressCoordinatorDataContext;

    int64_t LeaderboardDurationSeconds = 0;
    std::string StartRewardName;
    std::string StartRewardKey;
    int64_t StartRewardDurationSeconds = 0;
};

class LeaderboardBreakerEffectProgressCoordinator final
    : public Detail::LeaderboardCoordinator<BreakerEffectProgressCoordinator> {
public:
    static constexpr std::string_view START_POPUP_DESCRIPTION = "rrlb_start_screen_description";
    static constexpr std::string_view MAIN_POPUP_DESCRIPTION = "rrlb_msg";
    static constexpr std::string_view INFO_POPUP_ONE = "rrlb_info_default_1";
    static constexpr std::string_view INFO_POPUP_TWO = "rrlb_info_default_2";
    static constexpr std::string_view INFO_POPUP_THREE = "rrlb_info_default_3";
    static constexpr std::string_view INFO_POPUP_FOUR = "rrlb_info_default_4";

    using LeaderboardCoordinator::SetData;
    void SetData(const BaseProgressCoordinatorDataContext &context) override;

    int64_t LeaderboardDurationSeconds() const { return leaderboardDurationSeconds; }
    const std::string &StartRewardName() const { return startRewardName; }
    const std::string &StartRewardKey() const { return startRewardKey; }
    int64_t StartRewardDurationSeconds() const { return startRewardDurationSeconds; }

    std::string GetStartDescriptionText() const override;
    std::string GetStartPrerequisiteDescriptionText(int32_t) const override { return GetStartDescriptionText(); }
    std::string GetMepProgressDescriptionText() const override;
    std::string GetInfoContainerOneText() const override;
    std::string GetInfoContainerTwoText() const override;
    std::string GetInfoContainerThreeText() const override;
    std::string GetInfoContainerFourText() const override;
    static void Describe(TypeDescription<LeaderboardBreakerEffectProgressCoordinator> type);

private:
    int64_t leaderboardDurationSeconds = 0;
    std::string startRewardName;
    std::string startRewardKey;
    int64_t startRewardDurationSeconds = 0;
};

class LeaderboardMultiplierWinStreakProgressCoordinator final
    : public Detail::LeaderboardCoordinator<MultiplierWinStreakProgressCoordinator> {
public:
    std::string GetStartPrerequisiteDescriptionText(int32_t) const override { return {}; }
    // Tells how many more wins it takes until each win is worth more.
    std::string GetMepProgressDescriptionText() const override;
    std::string GetInfoContainerTwoText() const override;
    std::string GetInfoContainerFourText() const override;
    static void Describe(TypeDescription<LeaderboardMultiplierWinStreakProgressCoordinator> type);
};

}
