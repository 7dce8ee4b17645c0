/*
 * Defines the types that tell a popup what to show: as a rule the type fixes the canvas view, and
 * the fields carry what the opener wants to pass along. Most come from a macro table, which gives
 * each line a plain configuration and an asset wrapper. The structs after it add fields, preset
 * inherited values or decide for themselves whether they are valid. An opener creates one and
 * fills it before the popup reads it, as the bundle's purchase popup does with its Rewards during
 * Setup.
 */
#pragma once

#include "Game/Achievements/AchievementPopupConfig.h"
#include "Game/LiveEvents/Bingo/IBingoModels.h"
#include "Game/LiveEvents/EventPopupConfig.h"
#include "Game/LiveEvents/Keno/IKenoGemModel.h"

#include "Engine/Rewards/RewardModel.h"
#include "LeaderboardsSdk/Leaderboard.h"

// What the popups of live events are opened with, but for those whose feature has a header of its own.
namespace Tarrowby {

// The table of those that need nothing but their type. A line makes two classes: POPUP(Keno, KENO) the configuration
// KenoPopupConfig, and for content ScriptableKenoPopupConfig, an asset that holds one.
#define PLAIN_EVENT_POPUPS(POPUP)                                                                                      \
    /* Progress and shops */                                                                                           \
    POPUP(AirshipChallenge, AIRSHIP_CHALLENGE)                                                                         \
    POPUP(AirshipVault, AIRSHIP_VAULT)                                                                                 \
    POPUP(BattlePassEnd, BATTLE_PASS_END)                                                                              \
    POPUP(BattlePassPremiumPurchase, BATTLE_PASS_PREMIUM_PURCHASE)                                                     \
    POPUP(BingoChallenge, BINGO_CHALLENGE)                                                                             \
    POPUP(BiscaneTime, BISCANE_TIME)                                                                                   \
    POPUP(DailySpecialsV2, DAILY_SPECIALS_V2)                                                                          \
    POPUP(DailySpinnerFTUE, DAILY_SPINNER_FTUE)                                                                        \
    POPUP(HarvestFestival, HARVEST_FESTIVAL_POPUP)                                                                     \
    POPUP(PetsTokenPostGame, PET_TOKEN_POST_GAME_POPUP)                                                                \
    POPUP(PetsTokenReward, PET_TOKEN_REWARD_POPUP)                                                                     \
    POPUP(RadovevIrev, MACARON_TOWER)                                                                                  \
    POPUP(SeasonalRewards, SEASONAL_REWARDS)                                                                           \
    POPUP(StarBiscane, STAR_BISCANE)                                                                                   \
    /* Boosts for a time, races and game shows */                                                                      \
    POPUP(BoostAMoveInfo, BOOST_A_MOVE_POPUP)                                                                          \
    POPUP(BoostATicketInfo, BOOST_A_TICKET_POPUP)                                                                      \
    POPUP(DadavUvori, DONUT_BREAK_PROGRESS_POPUP)                                                                      \
    POPUP(DadavUvoriEnd, DONUT_BREAK_END_POPUP)                                                                        \
    POPUP(DadavUvoriInfo, DONUT_BREAK_INFO_POPUP)                                                                      \
    POPUP(DadavUvoriOptIn, DONUT_BREAK_OPT_IN_POPUP)                                                                   \
    POPUP(DizodoVazu, PROMO_DIZODO_VAZU_POPUP)                                                                         \
    POPUP(HappyHourInfo, HAPPY_HOUR_INFO)                                                                              \
    POPUP(PastryClass, PASTRY_CLASS_POPUP)                                                                             \
    POPUP(Pegfall, PROMO_PEGFALL_POPUP)                                                                                \
    POPUP(PlusTenInfo, PLUS_TEN_INFO)                                                                                  \
    POPUP(VazedUreradV2AllRacesComplete, SUGAR_SPRINT_V2_ALL_RACES_COMPLETE_POPUP)                                     \
    POPUP(VazedUreradV2End, SUGAR_SPRINT_V2_END_POPUP)                                                                 \
    POPUP(VazedUreradV2Main, SUGAR_SPRINT_V2_MAIN_POPUP)                                                               \
    POPUP(VazedUreradV2Start, SUGAR_SPRINT_V2_START_POPUP)                                                             \
    POPUP(Vudavero, PROMO_VUDAVERO_POPUP)                                                                              \
    POPUP(ZozivAdUvuvire, PROMO_ZOZIV_AD_UVUVIRE_POPUP)                                                                \
    POPUP(ZozivAdUvuvireWatch, PROMO_ZOZIV_AD_UVUVIRE_WATCH_POPUP)                                                     \
    /* The climb */                                                                                                    \
    POPUP(BiscaneClimbChampionAd, BISCANE_CLIMB_CHAMPION_AD_POPUP)                                                     \
    POPUP(BiscaneClimbChampionLocked, BISCANE_CLIMB_CHAMPION_LOCKED_POPUP)                                             \
    POPUP(BiscaneClimbChampionUnlocked, BISCANE_CLIMB_CHAMPION_UNLOCKED_POPUP)                                         \
    POPUP(BiscaneClimbClaimRewards, BISCANE_CLIMB_CLAIM_REWARDS_POPUP)                                                 \
    POPUP(BiscaneClimbEnd, BISCANE_CLIMB_END_POPUP)                                                                    \
    POPUP(BiscaneClimbFindingPlayers, BISCANE_CLIMB_FINDING_PLAYERS_POPUP)                                             \
    POPUP(BiscaneClimbInfo, BISCANE_CLIMB_INFO_POPUP)                                                                  \
    POPUP(BiscaneClimbMain, BISCANE_CLIMB_MAIN_POPUP)                                                                  \
    /* Small games */                                                                                                  \
    POPUP(BingoV2Main, BINGO_V2_MAIN_POPUP)                                                                            \
    POPUP(BingoV2Start, BINGO_V2_START_POPUP)                                                                          \
    POPUP(ColorScrambleBonus, COLOR_SCRAMBLE_BONUS_POPUP)                                                              \
    POPUP(ColorScrambleInfo, COLOR_SCRAMBLE_INFO_POPUP)                                                                \
    POPUP(ColorScrambleMain, COLOR_SCRAMBLE_MAIN_POPUP)                                                                \
    POPUP(ColorScrambleStart, COLOR_SCRAMBLE_START_POPUP)                                                              \
    POPUP(KenoDrawing, KENO_DRAWING_POPUP)                                                                             \
    POPUP(KenoEventResults, KENO_EVENT_RESULTS_POPUP)                                                                  \
    POPUP(KenoInfo, KENO_INFO_POPUP)                                                                                   \
    POPUP(KenoMain, KENO_MAIN_POPUP)                                                                                   \
    POPUP(KenoStart, KENO_START_POPUP)                                                                                 \
    POPUP(TreasureHuntV2Congrats, TREASURE_HUNT_V2_CONGRATS_POPUP)                                                     \
    POPUP(TreasureHuntV2Main, TREASURE_HUNT_V2_MAIN_POPUP)                                                             \
    POPUP(TreasureHuntV2StartEvent, TREASURE_HUNT_V2_START_EVENT_POPUP)                                                \
    /* Portals and words */                                                                                            \
    POPUP(HintWordsBonus, HINT_WORDS_BONUS_POPUP)                                                                      \
    POPUP(HintWordsEnd, HINT_WORDS_END_POPUP)                                                                          \
    POPUP(HintWordsStart, HINT_WORDS_START_EVENT_POPUP)                                                                \
    POPUP(NewMechanicsRevealEnd, NEW_MECHANICS_REVEAL_END_POPUP)                                                       \
    POPUP(NewMechanicsRevealOpenPortalInfo, NEW_MECHANICS_REVEAL_OPEN_PORTAL_POPUP)                                    \
    POPUP(NewMechanicsRevealPortalClosingCompleteAnimation,                                                            \
          NEW_MECHANICS_REVEAL_PORTAL_COMPLETE_CLOSING_ANIMATION_POPUP)                                                \
    POPUP(NewMechanicsRevealPortalOpeningAnimation, NEW_MECHANICS_REVEAL_PORTAL_OPENING_POPUP)                         \
    POPUP(NewMechanicsRevealPortalOpeningCompleteAnimation,                                                            \
          NEW_MECHANICS_REVEAL_PORTAL_COMPLETE_OPENING_ANIMATION_POPUP)                                                \
    POPUP(NewMechanicsRevealProgress, NEW_MECHANICS_REVEAL_PROGRESS_POPUP)                                             \
    POPUP(NewMechanicsRevealStart, NEW_MECHANICS_REVEAL_START_POPUP)                                                   \
    POPUP(SuperRainbowCakeInfo, SUPER_RAINBOW_CAKE_INFO_POPUP)                                                         \
    POPUP(SuperRainbowCakeUnlock, SUPER_RAINBOW_CAKE_UNLOCK_POPUP)

// The second argument is pasted behind CanvasViewType::, so it must be the bare name of a view; it
// needn't resemble the first, as in POPUP(RadovevIrev, MACARON_TOWER). The results are aliases,
// not classes of their own. They can't be forward-declared as structs, and two lines with the same
// view would name one and the same type.
#define POPUP(Name, id)                                                                                                \
    using Name##PopupConfig = PlainEventPopupConfig<CanvasViewType::id>;                                               \
    using Scriptable##Name##PopupConfig = ScriptableEventPopupConfig<Name##PopupConfig>;
// The table takes the macro to apply as its argument, so the same list can be expanded again with
// another macro, and a line added to it reaches each expansion. POPUP is undefined right after, to
// keep so short a name from leaking into files that include this one.
PLAIN_EVENT_POPUPS(POPUP)
#undef POPUP

// Those whose asset has another name.
using BoostACoindInfoPopupConfig = PlainEventPopupConfig<CanvasViewType::BOOST_A_COIN_POPUP>;
using ScriptableBoostACoinInfoPopupConfig = ScriptableEventPopupConfig<BoostACoindInfoPopupConfig>;
using HintWordsMainPopupConfig = PlainEventPopupConfig<CanvasViewType::HINT_WORDS_MAIN_POPUP>;
using ScriptableHintWordsProgressPopupConfig = ScriptableEventPopupConfig<HintWordsMainPopupConfig>;

// --- Those with rules or fields ---

// It is kept from children, unless its event is made for them.
template <int32_t popupType>
struct UnderAgeSafePopupConfig : PlainEventPopupConfig<popupType> {
    // Both tests must pass, and the second looks the event up by ID, so ID has to be set before
    // anyone asks. It is written this->ID because the base depends on the template parameter, and
    // a bare ID wouldn't be found there.
    bool Valid() const override { return EventPopupConfig::Valid() && IsSafe(this->ID); }
    // Names EventPopupConfig as the described base and passes over the plain template in between.
    // The word template is required, since the type of the argument depends on popupType.
    static void Describe(TypeDescription<UnderAgeSafePopupConfig> type) { type.template Base<EventPopupConfig>(); }

private:
    // Takes only the event's id, so the answer depends on the event and not on the state of one
    // popup. It is a template member without a body here: each popupType in use needs an
    // instantiated definition in some source file, or linking fails.
    static bool IsSafe(const std::string &eventId);
};
using BattlePassPopupConfig = UnderAgeSafePopupConfig<CanvasViewType::BATTLE_PASS>;
using BuildABundlePopupConfig = UnderAgeSafePopupConfig<CanvasViewType::BUILD_A_BUNDLE_POPUP>;

// The purchase popup gives the first reward to its first view, the second to the next, and so on,
// so the order of Rewards counts. Validity isn't overridden here: an empty list isn't refused by
// this type and leads to a popup with all its reward views hidden.
struct BuildABundlePurchasePopupConfig : PlainEventPopupConfig<CanvasViewType::BUILD_A_BUNDLE_PURCHASE_POPUP> {
    static void Describe(TypeDescription<BuildABundlePurchasePopupConfig> type);

    // What the player has put into the bundle.
    Norvex::RewardModels Rewards;
};

struct DailySpecialsPopupConfig : PlainEventPopupConfig<CanvasViewType::DAILY_SPECIALS> {
    // Presets the event id, which no other configuration here does, so an opener needn't supply
    // one. It is only a starting value, and a later assignment to ID replaces it.
    DailySpecialsPopupConfig() { ID = "ds_main"; }
    static void Describe(TypeDescription<DailySpecialsPopupConfig> type);
};

struct PiggyBankPopupConfig : PlainEventPopupConfig<CanvasViewType::PIGGY_BANK> {
    static void Describe(TypeDescription<PiggyBankPopupConfig> type);

    // Has to be set by whoever opens the popup from the badge; other openers can leave it alone.
    bool OpenedFromBadge = false;
};
// Carries the numbers that the info popup explains, handed over by the opener. They are plain
// copies, so later changes to their source don't reach a popup that is already open.
struct PiggyBankInfoPopupConfig : PlainEventPopupConfig<CanvasViewType::PIGGY_BANK_INFO> {
    // With both defaults this is also the default constructor, so a configuration can be made
    // first and filled afterwards. Explicit keeps a lone integer from silently turning into a
    // configuration.
    explicit PiggyBankInfoPopupConfig(int32_t coinsPerWinBase = 0, int32_t firstAttemptMultiplier = 0)
        : CoinsPerWinBase(coinsPerWinBase), FirstAttemptMultiplier(firstAttemptMultiplier) {}
    static void Describe(TypeDescription<PiggyBankInfoPopupConfig> type);

    int32_t CoinsPerWinBase;
    int32_t FirstAttemptMultiplier;
};

struct PrizeShopPopupConfig : PlainEventPopupConfig<CanvasViewType::PRIZE_SHOP> {
    // The flag is inherited, and an inherited field can't be given a default member initializer,
    // so it is set in the constructor body.
    PrizeShopPopupConfig() { useSnapshotBackground = true; }
    static void Describe(TypeDescription<PrizeShopPopupConfig> type);
};

// Replaces the inherited Valid with a condition of its own, so a change to the general event rules
// reaches it only as far as that override calls them.
struct WinStreakPopupConfig : PlainEventPopupConfig<CanvasViewType::SUGAR_STREAK> {
    // Its event has tiers.
    bool Valid() const override;
    static void Describe(TypeDescription<WinStreakPopupConfig> type);

    // Off unless the opener asks for it, so a popup opened with the defaults doesn't request the
    // animation.
    bool ShowProgressAnimation = false;
};

// The second base lets code read and set the automatic flag without knowing that it deals with a
// flyer. The flag is private, so both directions go through the two overrides.
struct ModularFlyerPopupConfig : PlainEventPopupConfig<CanvasViewType::MODULAR_FLYER_POPUP>, IAutoPopupLogPopupConfig {
    bool IsAutoPopup() const override { return isAutoPopup; }
    void SetIsAutoPopup(bool is) override { isAutoPopup = is; }
    static void Describe(TypeDescription<ModularFlyerPopupConfig> type);

private:
    // Until SetIsAutoPopup(true) is called, the configuration reports that it wasn't opened
    // automatically.
    bool isAutoPopup = false;
};

// For the popups of competitions; whoever makes one sets its type.
struct PVPPopupConfig : EventPopupConfig {
    static void Describe(TypeDescription<PVPPopupConfig> type);
};
// PVPPopupConfig leaves the view open, unlike the plain template, whose argument names it. The
// constructor therefore has to set type; a sibling for another competition would do the same with
// its own view.
struct AirshipChaseProgressPopupConfig : PVPPopupConfig {
    AirshipChaseProgressPopupConfig() { type = CanvasViewType::AIRSHIP_CHASE_PVP_LEADERBOARD; }
    static void Describe(TypeDescription<AirshipChaseProgressPopupConfig> type);
};

struct BiscaneClimbStartPopupConfig : PlainEventPopupConfig<CanvasViewType::BISCANE_CLIMB_START_POPUP> {
    // The values are 0 for Badge and 1 for MapProgressEvent. Add new sources at the end, so that
    // numbers already stored in data keep their meaning.
    enum class UiFlowSource : int32_t { Badge, MapProgressEvent };

    UiFlowSource GetUiFlowSource() const { return uiFlowSource; }
    static void Describe(TypeDescription<BiscaneClimbStartPopupConfig> type);

    // Badge applies when the opener says nothing, so an opening caused by map progress must set
    // this explicitly.
    UiFlowSource uiFlowSource = UiFlowSource::Badge;
};

// Derives from the general PopupConfig and not from the event one, so the rules of
// EventPopupConfig don't apply. What it needs instead is a model, handed over directly and not
// found through an event id.
struct BingoV2InfoPopupConfig : Norvex::PopupConfig {
    BingoV2InfoPopupConfig() { type = CanvasViewType::BINGO_V2_INFO_POPUP; }
    // False for a newly made configuration, true once Model is set, and false again after Cleanup.
    bool Valid() const override { return bool(Model); }
    // Lets go of the model, so that a configuration which outlives its popup doesn't keep
    // referring to it. It can't be used again until Model is assigned anew.
    void Cleanup() override { Model = nullptr; }
    static void Describe(TypeDescription<BingoV2InfoPopupConfig> type);

    Ref<IBingoV2GemModel> Model;
};

// The opener sets the terms of the offer. For example, TokenReward 3, CoinCost 50 and AdEnabled
// true stand for 3 tokens, at 50 coins or for an advert. The defaults describe no real offer, with
// 0 tokens for 0 coins, so the first two need to be filled in.
struct ColorScrambleLastChanceTokenPopupConfig
    : PlainEventPopupConfig<CanvasViewType::COLOR_SCRAMBLE_LAST_CHANCE_TOKEN_POPUP> {
    static void Describe(TypeDescription<ColorScrambleLastChanceTokenPopupConfig> type);

    // So many tokens for so many coins, or for an advert.
    int32_t TokenReward = 0;
    int32_t CoinCost = 0;
    // Off by default, so the advert is offered only when the opener has asked for it.
    bool AdEnabled = false;
};

struct KenoJackpotPopupConfig : PlainEventPopupConfig<CanvasViewType::KENO_JACKPOT_POPUP> {
    static void Describe(TypeDescription<KenoJackpotPopupConfig> type);

    // Holds its own copies of the entries, so the list stays as it was when the popup was opened,
    // even if the leaderboard moves on.
    std::vector<Kelvane::LeaderboardsSdk::LeaderboardEntry> JackpotWinners;
    // Nothing here ties this to JackpotWinners. Whoever fills the list has to set the flag to
    // match, or the popup is given two answers that disagree.
    bool WonJackpot = false;
};
struct KenoCardResultsPopupConfig : PlainEventPopupConfig<CanvasViewType::KENO_CARD_RESULTS_POPUP> {
    static void Describe(TypeDescription<KenoCardResultsPopupConfig> type);

    // Shared ownership keeps the card alive for as long as the configuration holds it, without
    // copying it, and const keeps the popup from changing the result. It is null until the opener
    // sets it, and this type adds no check for that.
    std::shared_ptr<const IKenoGemModel::ScoredCard> ScoredCard;
};

struct NewMechanicsRevealInfoPopupConfig : PlainEventPopupConfig<CanvasViewType::NEW_MECHANICS_REVEAL_INFO_POPUP> {
    static void Describe(TypeDescription<NewMechanicsRevealInfoPopupConfig> type);

    // A request to whatever handles the closing; the default asks for nothing to follow.
    bool ShouldTriggerEventScreenOnClose = false;
};

struct SuperRainbowCakePortalPopupConfig : PlainEventPopupConfig<CanvasViewType::SUPER_RAINBOW_CAKE_PORTAL_POPUP> {
    // Open is 0 and Close is 1. As with the climb's sources, keep the order if the numbers are
    // stored in data.
    enum class PortalType : int32_t { Open, Close };

    // The only public access to the private field. There is no setter, so code that holds a
    // configuration can read the direction but not turn it round.
    PortalType PortalMotion() const { return portalType; }
    static void Describe(TypeDescription<SuperRainbowCakePortalPopupConfig> type);

private:
    PortalType portalType = PortalType::Open;
};

struct HintWordsInfoPopupConfig : PlainEventPopupConfig<CanvasViewType::HINT_WORDS_INFO_POPUP> {
    static void Describe(TypeDescription<HintWordsInfoPopupConfig> type);

    // Lets the opener have the progress popup follow this one. By default closing leads nowhere
    // further.
    bool DisplayProgressPopupOnClose = false;
};

struct LapsedUserPopupConfig : AchievementPopupConfig {
    // Runs after the constructor of AchievementPopupConfig, so this view replaces any that the
    // base has chosen, while the rest of the base's setup is kept.
    LapsedUserPopupConfig() { type = CanvasViewType::LAPSED_USER_POPUP; }
    static void Describe(TypeDescription<LapsedUserPopupConfig> type);
};

}
