/*
 * Gives code that opens a popup an object to fill in and hand over. A popup with nothing further
 * to carry gets an alias from the table; one with data, a default or a check of its own gets a
 * struct. The caller sets ID and the fields first, then Valid can refuse the configuration, and
 * Cleanup can let go of what it holds. Types built on EventPopupConfig carry the event's ID, by
 * which EventsInPopups finds out whether an event still has a popup that is open or next.
 */
#pragma once

#include "Game/Achievements/AchievementPopupConfig.h"
#include "Game/EventKit/Popups/EventPopupConfig.h"
#include "Game/LiveEvents/Bingo/IBingoModels.h"
#include "Game/LiveEvents/Keno/IKenoGemModel.h"

#include "Engine/Rewards/RewardModel.h"
#include "LeaderboardsSdk/Leaderboard.h"

// What the popups of live events are opened with, but for those whose feature has a header of its own.
namespace Tarrowby {

// The table of those that need nothing but their type. Each line also makes an asset that holds such a configuration,
// whose name begins with "Scriptable".
#define PLAIN_EVENT_POPUPS(POPUP)                                                                                      \
    /* Progress and shops */                                                                                           \
    POPUP(AirshipChallengePopupConfig, AIRSHIP_CHALLENGE)                                                              \
    POPUP(AirshipVaultPopupConfig, AIRSHIP_VAULT)                                                                      \
    POPUP(BattlePassEndPopupConfig, BATTLE_PASS_END)                                                                   \
    POPUP(BattlePassPremiumPurchasePopupConfig, BATTLE_PASS_PREMIUM_PURCHASE)                                          \
    POPUP(BingoChallengePopupConfig, BINGO_CHALLENGE)                                                                  \
    POPUP(BiscaneTimePopupConfig, BISCANE_TIME)                                                                        \
    POPUP(DailySpecialInfoPopupConfig, DAILY_SPECIALS_INFO)                                                            \
    POPUP(DailySpecialMainPopupConfig, DAILY_SPECIALS_MAIN)                                                            \
    POPUP(DailySpecialRewardFlowPopupConfig, DAILY_SPECIALS_REWARD_FLOW)                                               \
    POPUP(DailySpecialsV2PopupConfig, DAILY_SPECIALS_V2)                                                               \
    POPUP(DailySpinnerFTUEPopupConfig, DAILY_SPINNER_FTUE)                                                             \
    POPUP(DualOffersGemMEPPopupConfig, DUAL_OFFER_MEP)                                                                 \
    POPUP(HarvestFestivalPopupConfig, HARVEST_FESTIVAL_POPUP)                                                          \
    POPUP(PetsTokenPostGamePopupConfig, PET_TOKEN_POST_GAME_POPUP)                                                     \
    POPUP(PetsTokenRewardPopupConfig, PET_TOKEN_REWARD_POPUP)                                                          \
    POPUP(RadovevIrevPopupConfig, MACARON_TOWER)                                                                       \
    POPUP(SeasonalRewardsPopupConfig, SEASONAL_REWARDS)                                                                \
    POPUP(StampCardEventFTUEPopupConfig, STAMP_CARD_FTUE)                                                              \
    POPUP(StampCardEventInfoPopupConfig, STAMP_CARD_INFO)                                                              \
    POPUP(StarBiscanePopupConfig, STAR_BISCANE)                                                                        \
    /* Boosts for a time, races and game shows */                                                                      \
    POPUP(BoostAMoveInfoPopupConfig, BOOST_A_MOVE_POPUP)                                                               \
    POPUP(BoostATicketInfoPopupConfig, BOOST_A_TICKET_POPUP)                                                           \
    POPUP(DadavUvoriPopupConfig, DONUT_BREAK_PROGRESS_POPUP)                                                           \
    POPUP(DadavUvoriEndPopupConfig, DONUT_BREAK_END_POPUP)                                                             \
    POPUP(DadavUvoriInfoPopupConfig, DONUT_BREAK_INFO_POPUP)                                                           \
    POPUP(DadavUvoriOptInPopupConfig, DONUT_BREAK_OPT_IN_POPUP)                                                        \
    POPUP(DizodoVazuPopupConfig, PROMO_DIZODO_VAZU_POPUP)                                                              \
    POPUP(HappyHourInfoPopupConfig, HAPPY_HOUR_INFO)                                                                   \
    POPUP(PastryClassPopupConfig, PASTRY_CLASS_POPUP)                                                                  \
    POPUP(PegfallPopupConfig, PROMO_PEGFALL_POPUP)                                                                     \
    POPUP(PlusTenInfoPopupConfig, PLUS_TEN_INFO)                                                                       \
    POPUP(UnlimitedBoostersPopupConfig, UNLIMITED_BOOSTERS)                                                            \
    POPUP(VazedUreradV2AllRacesCompletePopupConfig, SUGAR_SPRINT_V2_ALL_RACES_COMPLETE_POPUP)                          \
    POPUP(VazedUreradV2EndPopupConfig, SUGAR_SPRINT_V2_END_POPUP)                                                      \
    POPUP(VazedUreradV2MainPopupConfig, SUGAR_SPRINT_V2_MAIN_POPUP)                                                    \
    POPUP(VazedUreradV2StartPopupConfig, SUGAR_SPRINT_V2_START_POPUP)                                                  \
    POPUP(VudaveroPopupConfig, PROMO_VUDAVERO_POPUP)                                                                   \
    POPUP(ZozivAdUvuvirePopupConfig, PROMO_ZOZIV_AD_UVUVIRE_POPUP)                                                     \
    POPUP(ZozivAdUvuvireWatchPopupConfig, PROMO_ZOZIV_AD_UVUVIRE_WATCH_POPUP)                                          \
    /* The climb */                                                                                                    \
    POPUP(BiscaneClimbChampionAdPopupConfig, BISCANE_CLIMB_CHAMPION_AD_POPUP)                                          \
    POPUP(BiscaneClimbChampionLockedPopupConfig, BISCANE_CLIMB_CHAMPION_LOCKED_POPUP)                                  \
    POPUP(BiscaneClimbChampionUnlockedPopupConfig, BISCANE_CLIMB_CHAMPION_UNLOCKED_POPUP)                              \
    POPUP(BiscaneClimbClaimRewardsPopupConfig, BISCANE_CLIMB_CLAIM_REWARDS_POPUP)                                      \
    POPUP(BiscaneClimbEndPopupConfig, BISCANE_CLIMB_END_POPUP)                                                         \
    POPUP(BiscaneClimbFindingPlayersPopupConfig, BISCANE_CLIMB_FINDING_PLAYERS_POPUP)                                  \
    POPUP(BiscaneClimbInfoPopupConfig, BISCANE_CLIMB_INFO_POPUP)                                                       \
    POPUP(BiscaneClimbMainPopupConfig, BISCANE_CLIMB_MAIN_POPUP)                                                       \
    /* Small games */                                                                                                  \
    POPUP(BingoV2MainPopupConfig, BINGO_V2_MAIN_POPUP)                                                                 \
    POPUP(BingoV2StartPopupConfig, BINGO_V2_START_POPUP)                                                               \
    POPUP(ColorScrambleBonusPopupConfig, COLOR_SCRAMBLE_BONUS_POPUP)                                                   \
    POPUP(ColorScrambleInfoPopupConfig, COLOR_SCRAMBLE_INFO_POPUP)                                                     \
    POPUP(ColorScrambleMainPopupConfig, COLOR_SCRAMBLE_MAIN_POPUP)                                                     \
    POPUP(ColorScrambleStartPopupConfig, COLOR_SCRAMBLE_START_POPUP)                                                   \
    POPUP(KenoDrawingPopupConfig, KENO_DRAWING_POPUP)                                                                  \
    POPUP(KenoEventResultsPopupConfig, KENO_EVENT_RESULTS_POPUP)                                                       \
    POPUP(KenoInfoPopupConfig, KENO_INFO_POPUP)                                                                        \
    POPUP(KenoMainPopupConfig, KENO_MAIN_POPUP)                                                                        \
    POPUP(KenoStartPopupConfig, KENO_START_POPUP)                                                                      \
    POPUP(TreasureHuntV2CongratsPopupConfig, TREASURE_HUNT_V2_CONGRATS_POPUP)                                          \
    POPUP(TreasureHuntV2MainPopupConfig, TREASURE_HUNT_V2_MAIN_POPUP)                                                  \
    POPUP(TreasureHuntV2StartEventPopupConfig, TREASURE_HUNT_V2_START_EVENT_POPUP)                                     \
    /* Portals and words */                                                                                            \
    POPUP(HintWordsBonusPopupConfig, HINT_WORDS_BONUS_POPUP)                                                           \
    POPUP(HintWordsEndPopupConfig, HINT_WORDS_END_POPUP)                                                               \
    POPUP(HintWordsStartPopupConfig, HINT_WORDS_START_EVENT_POPUP)                                                     \
    POPUP(NewMechanicsRevealEndPopupConfig, NEW_MECHANICS_REVEAL_END_POPUP)                                            \
    POPUP(NewMechanicsRevealOpenPortalInfoPopupConfig, NEW_MECHANICS_REVEAL_OPEN_PORTAL_POPUP)                         \
    POPUP(NewMechanicsRevealPortalClosingCompleteAnimationPopupConfig,                                                 \
          NEW_MECHANICS_REVEAL_PORTAL_COMPLETE_CLOSING_ANIMATION_POPUP)                                                \
    POPUP(NewMechanicsRevealPortalOpeningAnimationPopupConfig, NEW_MECHANICS_REVEAL_PORTAL_OPENING_POPUP)              \
    POPUP(NewMechanicsRevealPortalOpeningCompleteAnimationPopupConfig,                                                 \
          NEW_MECHANICS_REVEAL_PORTAL_COMPLETE_OPENING_ANIMATION_POPUP)                                                \
    POPUP(NewMechanicsRevealProgressPopupConfig, NEW_MECHANICS_REVEAL_PROGRESS_POPUP)                                  \
    POPUP(NewMechanicsRevealStartPopupConfig, NEW_MECHANICS_REVEAL_START_POPUP)                                        \
    POPUP(SuperRainbowCakeInfoPopupConfig, SUPER_RAINBOW_CAKE_INFO_POPUP)                                              \
    POPUP(SuperRainbowCakeUnlockPopupConfig, SUPER_RAINBOW_CAKE_UNLOCK_POPUP)

// Writes two aliases for a row. POPUP(KenoMainPopupConfig, KENO_MAIN_POPUP) gives
// KenoMainPopupConfig, which is PlainEventPopupConfig over CanvasViewType::KENO_MAIN_POPUP, and
// ScriptableKenoMainPopupConfig, which wraps it. These are aliases and not classes: two rows with
// the same id would name one and the same type, and a forward declaration such as struct
// KenoMainPopupConfig would clash with them.
#define POPUP(Name, id)                                                                                                \
    using Name = PlainEventPopupConfig<CanvasViewType::id>;                                                            \
    using Scriptable##Name = ScriptableEventPopupConfig<Name>;
// The table takes the macro to apply as its argument and stays defined after this header, so other
// code can run through the same rows with a macro of its own. POPUP is undefined right after its
// use, because such a short name would otherwise reach every file that includes this one.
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
    // The general check comes first, and IsSafe is asked only if it passes. Naming
    // EventPopupConfig makes that call a direct one; a virtual call would come back here without
    // end. ID needs this-> because the base class depends on popupType, and the compiler wouldn't
    // look for the name there otherwise.
    bool Valid() const override { return EventPopupConfig::Valid() && IsSafe(this->ID); }
    // Names EventPopupConfig as the base, passing over the PlainEventPopupConfig in between. The
    // word template is needed because type depends on popupType, so the compiler can't tell by
    // itself that Base is a member template.
    static void Describe(TypeDescription<UnderAgeSafePopupConfig> type) { type.template Base<EventPopupConfig>(); }

private:
    // Gets the ID alone, so the answer rests on the event and not on the popup; ID must therefore
    // be set before Valid is called. As a member of a template it exists once for each popupType
    // in use, here for BATTLE_PASS and BUILD_A_BUNDLE_POPUP.
    static bool IsSafe(const std::string &eventId);
};
using BattlePassPopupConfig = UnderAgeSafePopupConfig<CanvasViewType::BATTLE_PASS>;
using BuildABundlePopupConfig = UnderAgeSafePopupConfig<CanvasViewType::BUILD_A_BUNDLE_POPUP>;

// Carries the chosen content over to the purchase popup. The struct adds no check of its own for
// it, so whoever opens the popup has to fill in Rewards first.
struct BuildABundlePurchasePopupConfig : PlainEventPopupConfig<CanvasViewType::BUILD_A_BUNDLE_PURCHASE_POPUP> {
    static void Describe(TypeDescription<BuildABundlePurchasePopupConfig> type);

    // What the player has put into the bundle.
    Norvex::RewardModels Rewards;
};

// A struct and not a row of the table, because a row has no place for a default ID.
struct DailySpecialsPopupConfig : PlainEventPopupConfig<CanvasViewType::DAILY_SPECIALS> {
    // With this default a caller needn't name an event, and EventsInPopups::Has("ds_main") is true
    // while the popup is open or next. A caller may still overwrite ID afterwards. It is assigned
    // in the body, since an initialiser list can't name a member of a base class.
    DailySpecialsPopupConfig() { ID = "ds_main"; }
    static void Describe(TypeDescription<DailySpecialsPopupConfig> type);
};

struct PiggyBankPopupConfig : PlainEventPopupConfig<CanvasViewType::PIGGY_BANK> {
    static void Describe(TypeDescription<PiggyBankPopupConfig> type);

    // Starts false, so the code behind the badge has to set it, and other callers can leave it
    // alone.
    bool OpenedFromBadge = false;
};
struct PiggyBankInfoPopupConfig : PlainEventPopupConfig<CanvasViewType::PIGGY_BANK_INFO> {
    // Both arguments have defaults, so this is also the default constructor, which gives 0 and 0.
    // A call with one argument is possible too: PiggyBankInfoPopupConfig(5) has 5 coins per win
    // and a multiplier of 0. The word explicit keeps a bare integer from silently turning into a
    // configuration.
    explicit PiggyBankInfoPopupConfig(int32_t coinsPerWinBase = 0, int32_t firstAttemptMultiplier = 0)
        : CoinsPerWinBase(coinsPerWinBase), FirstAttemptMultiplier(firstAttemptMultiplier) {}
    static void Describe(TypeDescription<PiggyBankInfoPopupConfig> type);

    // These two fields have no initialisers, as the constructor sets both. A further constructor
    // would have to set them as well, or they would hold arbitrary values.
    int32_t CoinsPerWinBase;
    int32_t FirstAttemptMultiplier;
};

struct PrizeShopPopupConfig : PlainEventPopupConfig<CanvasViewType::PRIZE_SHOP> {
    // The field is inherited, and the base is complete by the time this body runs, so the value
    // set here wins over the default of the base.
    PrizeShopPopupConfig() { useSnapshotBackground = true; }
    static void Describe(TypeDescription<PrizeShopPopupConfig> type);
};

struct WinStreakPopupConfig : PlainEventPopupConfig<CanvasViewType::SUGAR_STREAK> {
    // Its event has tiers.
    bool Valid() const override;
    static void Describe(TypeDescription<WinStreakPopupConfig> type);

    // Off unless the caller asks for it before opening the popup; Valid and this flag are separate
    // matters, so setting it doesn't make a configuration without a proper event acceptable.
    bool ShowProgressAnimation = false;
};

// The second base lets code that knows only IAutoPopupLogPopupConfig read and set whether the
// popup came up by itself. It is a public base, as is the default in a struct, so a pointer to
// this configuration converts to that interface.
struct ModularFlyerPopupConfig : PlainEventPopupConfig<CanvasViewType::MODULAR_FLYER_POPUP>, IAutoPopupLogPopupConfig {
    bool IsAutoPopup() const override { return isAutoPopup; }
    void SetIsAutoPopup(bool is) override { isAutoPopup = is; }
    static void Describe(TypeDescription<ModularFlyerPopupConfig> type);

private:
    // Private, unlike the fields of the configurations above, so outside code goes through the two
    // methods of the interface. It stays false until SetIsAutoPopup(true) is called.
    bool isAutoPopup = false;
};

// For the popups of competitions; whoever makes one sets its type.
struct PVPPopupConfig : EventPopupConfig {
    static void Describe(TypeDescription<PVPPopupConfig> type);
};
// Settles the type that PVPPopupConfig leaves open, so it is ready once made, yet it can still go
// wherever a PVPPopupConfig is taken.
struct AirshipChaseProgressPopupConfig : PVPPopupConfig {
    // Runs after the constructor of the base, so this type is the one that stays. Code that makes
    // a bare PVPPopupConfig has to do the same assignment itself.
    AirshipChaseProgressPopupConfig() { type = CanvasViewType::AIRSHIP_CHASE_PVP_LEADERBOARD; }
    static void Describe(TypeDescription<AirshipChaseProgressPopupConfig> type);
};

struct BiscaneClimbStartPopupConfig : PlainEventPopupConfig<CanvasViewType::BISCANE_CLIMB_START_POPUP> {
    // Badge is 0 and MapProgressEvent is 1. Add further sources at the end: one put in between
    // would shift the numbers and change the meaning of any that have been stored.
    enum class UiFlowSource : int32_t { Badge, MapProgressEvent };

    UiFlowSource GetUiFlowSource() const { return uiFlowSource; }
    static void Describe(TypeDescription<BiscaneClimbStartPopupConfig> type);

    // Public, so a caller sets it directly. One that opens the popup because of progress on the
    // map has to do so, or GetUiFlowSource returns Badge.
    UiFlowSource uiFlowSource = UiFlowSource::Badge;
};

// Built straight on Norvex::PopupConfig, so it has a model where the others have an event's ID.
// EventsInPopups looks for EventPopupConfig, and so passes over this one and goes on to the popup
// that follows it.
struct BingoV2InfoPopupConfig : Norvex::PopupConfig {
    BingoV2InfoPopupConfig() { type = CanvasViewType::BINGO_V2_INFO_POPUP; }
    // The model is the sole condition: a configuration that never got one is invalid, and so is
    // one that has been cleaned up.
    bool Valid() const override { return bool(Model); }
    // Gives up the reference to the model. Valid returns false from then on, until Model is set
    // again.
    void Cleanup() override { Model = nullptr; }
    static void Describe(TypeDescription<BingoV2InfoPopupConfig> type);

    Ref<IBingoV2GemModel> Model;
};

struct ColorScrambleLastChanceTokenPopupConfig
    : PlainEventPopupConfig<CanvasViewType::COLOR_SCRAMBLE_LAST_CHANCE_TOKEN_POPUP> {
    static void Describe(TypeDescription<ColorScrambleLastChanceTokenPopupConfig> type);

    // So many tokens for so many coins, or for an advert.
    int32_t TokenReward = 0;
    // The three fields are independent, and the caller fills in each: setting AdEnabled doesn't
    // bring the cost down to 0. For instance, TokenReward 3, CoinCost 50 and AdEnabled true stand
    // for 3 tokens, to be had for 50 coins or for an advert.
    int32_t CoinCost = 0;
    bool AdEnabled = false;
};

struct KenoJackpotPopupConfig : PlainEventPopupConfig<CanvasViewType::KENO_JACKPOT_POPUP> {
    static void Describe(TypeDescription<KenoJackpotPopupConfig> type);

    // The list is this configuration's own, so entries that are added to the leaderboard or
    // removed from it later don't change what the popup was given.
    std::vector<Kelvane::LeaderboardsSdk::LeaderboardEntry> JackpotWinners;
    // Filling JackpotWinners doesn't set this. The caller has to find out whether the player is
    // among the winners and say so here.
    bool WonJackpot = false;
};
struct KenoCardResultsPopupConfig : PlainEventPopupConfig<CanvasViewType::KENO_CARD_RESULTS_POPUP> {
    static void Describe(TypeDescription<KenoCardResultsPopupConfig> type);

    // Shares the scored card instead of copying it: the card lives at least as long as this
    // configuration, even if the game lets go of it meanwhile, and const keeps the popup from
    // changing it. It is null until the caller sets it.
    std::shared_ptr<const IKenoGemModel::ScoredCard> ScoredCard;
};

struct NewMechanicsRevealInfoPopupConfig : PlainEventPopupConfig<CanvasViewType::NEW_MECHANICS_REVEAL_INFO_POPUP> {
    static void Describe(TypeDescription<NewMechanicsRevealInfoPopupConfig> type);

    // The caller decides this before the popup opens, and the choice travels with the
    // configuration. It is false unless set.
    bool ShouldTriggerEventScreenOnClose = false;
};

struct SuperRainbowCakePortalPopupConfig : PlainEventPopupConfig<CanvasViewType::SUPER_RAINBOW_CAKE_PORTAL_POPUP> {
    enum class PortalType : int32_t { Open, Close };

    // The way for outside code to learn the direction, as the field itself is private and has no
    // setter.
    PortalType PortalMotion() const { return portalType; }
    static void Describe(TypeDescription<SuperRainbowCakePortalPopupConfig> type);

private:
    // Open by default. Describe is a member of the struct, so it can reach this field although it
    // is private.
    PortalType portalType = PortalType::Open;
};

struct HintWordsInfoPopupConfig : PlainEventPopupConfig<CanvasViewType::HINT_WORDS_INFO_POPUP> {
    static void Describe(TypeDescription<HintWordsInfoPopupConfig> type);

    // Like the flag in NewMechanicsRevealInfoPopupConfig, this is settled at opening and not at
    // closing; left alone, it asks for no further popup.
    bool DisplayProgressPopupOnClose = false;
};

}
