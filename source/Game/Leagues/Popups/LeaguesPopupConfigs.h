/*
 * Pairs each leagues popup with a configuration type of its own. Two templates do this: their
 * constructors set the view type from a template argument, and that of the season-end popups also
 * sets the motion, so whoever makes a configuration fills in just the remaining data.
 */
#pragma once

#include "Game/Achievements/AchievementPopupConfig.h"
#include "Game/UI/CanvasViewType.h"

// The configurations of the leagues' popups. Their ID is that of the leagues' model.
namespace Tarrowby {

// For the popups at the end of a season.
struct LeaguesTierBasePopupConfig : AchievementPopupConfig {
    // LeaguesTierPopupHelper uses these as indices into its lists of keys, so the values must
    // match the order there. They differ from LeaguesTeam's zones, where a demotion is -1 and not
    // 2.
    static constexpr int32_t MOTION_MAINTAIN = 0;
    static constexpr int32_t MOTION_PROMOTE = 1;
    static constexpr int32_t MOTION_DEMOTE = 2;

    static void Describe(TypeDescription<LeaguesTierBasePopupConfig> type);

    std::string teamName;
    // The team's new tier, and its rank in the past season.
    std::string tierName;
    // A higher number is a better tier: a promotion to tier 5 opens with the badge of 4, a
    // demotion to 5 with that of 6.
    int32_t tier = 0;
    int32_t rank = 0;
    int32_t motion = MOTION_MAINTAIN;
};

template <int32_t popupType, int32_t tierMotion>
struct LeaguesTierPopupConfig final : LeaguesTierBasePopupConfig {
    LeaguesTierPopupConfig() {
        type = popupType;
        motion = tierMotion;
    }
    static void Describe(TypeDescription<LeaguesTierPopupConfig> type) {
        type.template Base<LeaguesTierBasePopupConfig>();
    }
};
using LeaguesTierPromotePopupConfig =
    LeaguesTierPopupConfig<CanvasViewType::LEAGUES_TIER_PROMOTE_POPUP, LeaguesTierBasePopupConfig::MOTION_PROMOTE>;
using LeaguesTierDemotePopupConfig =
    LeaguesTierPopupConfig<CanvasViewType::LEAGUES_TIER_DEMOTE_POPUP, LeaguesTierBasePopupConfig::MOTION_DEMOTE>;
using LeaguesTierMaintainPopupConfig =
    LeaguesTierPopupConfig<CanvasViewType::LEAGUES_TIER_MAINTAIN_POPUP, LeaguesTierBasePopupConfig::MOTION_MAINTAIN>;

template <int32_t popupType>
struct LeaguesBenefitsPopupConfig final : AchievementPopupConfig {
    LeaguesBenefitsPopupConfig() { type = popupType; }
    static void Describe(TypeDescription<LeaguesBenefitsPopupConfig> type) {
        type.template Base<AchievementPopupConfig>();
    }
};
using LeaguesTierBenefitsInfoPopupConfig = LeaguesBenefitsPopupConfig<CanvasViewType::LEAGUES_BENEFITS_INFO_POPUP>;
using LeaguesTierBenefitsPopupConfig = LeaguesBenefitsPopupConfig<CanvasViewType::LEAGUES_BENEFITS_POPUP>;

}
