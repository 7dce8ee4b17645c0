/*
 * Describes the configurations of the live events' popups to the type system, and holds the checks
 * that need an event's own interface. Each configuration lists its base and the members it adds,
 * then a DESCRIBED_TYPE line binds the class to its name. Plain configurations get theirs from a
 * macro list, those with an asset class are paired with it in one line, and the enums used as
 * fields come last. The checks find the event through EventAs, which treats a missing manager, a
 * missing event and an event of another kind alike.
 */
#include "Game/EventKit/Popups/EventPopupConfigs.h"

#include "Game/EventKit/IEventTraits.h"
#include "Game/LiveEvents/WinStreak/IWinStreakEventModel.h"

#include "Engine/LiveEvents/IEventModelManager.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

// None where there is no such event, or it is of another kind.
template <typename T>
static const T *EventAs(const std::string &id) {
    const ServiceRef<IEventModelManager> events;
    // The manager is tested first because the service may not be there. A dynamic_cast of null is
    // null again, so an unknown id needs no test of its own.
    return events ? dynamic_cast<const T *>(events->GetEventById(id)) : nullptr;
}

// Gives false for an event that can't be found or doesn't implement IUnderAgeSafe, so an event has
// to declare itself suitable.
template <int32_t popupType>
bool UnderAgeSafePopupConfig<popupType>::IsSafe(const std::string &eventId) {
    const auto event = EventAs<IUnderAgeSafe>(eventId);
    return event && event->IsUnderAgeSafe();
}
// The template's member is defined in this .cpp file, so each popup type that uses it has to be
// instantiated here.
template struct UnderAgeSafePopupConfig<CanvasViewType::BATTLE_PASS>;
template struct UnderAgeSafePopupConfig<CanvasViewType::BUILD_A_BUNDLE_POPUP>;

// Stricter than EventPopupConfig::Valid, which accepts an empty ID at once. Here the event must be
// found, must be a win streak and must have tiers; if the ID belongs to an event of another kind,
// EventAs returns null and the result is false.
bool WinStreakPopupConfig::Valid() const {
    const auto streak = EventAs<IWinStreakEventModel>(ID);
    return streak && streak->Tiers();
}

// The plain ones

#define POPUP(Name, id)                                                                                                \
    DESCRIBED_TYPE(Name, "Tarrowby." #Name)                                                                            \
    DESCRIBED_TYPE(Scriptable##Name, "Tarrowby.Scriptable" #Name)
// Runs POPUP once for each entry of the list. An entry named Foo describes Foo as "Tarrowby.Foo"
// and ScriptableFoo as "Tarrowby.ScriptableFoo", so both classes must be declared. The id isn't
// used here. An entry added to the list is described without a change in this file.
PLAIN_EVENT_POPUPS(POPUP)
#undef POPUP

DESCRIBED_TYPE(BoostACoindInfoPopupConfig, "Tarrowby.BoostACoindInfoPopupConfig")
DESCRIBED_TYPE(ScriptableBoostACoinInfoPopupConfig, "Tarrowby.ScriptableBoostACoinInfoPopupConfig")
DESCRIBED_TYPE(HintWordsMainPopupConfig, "Tarrowby.HintWordsMainPopupConfig")
DESCRIBED_TYPE(ScriptableHintWordsProgressPopupConfig, "Tarrowby.ScriptableHintWordsProgressPopupConfig")

// Those with fields. What is only set by code is State.

void BuildABundlePurchasePopupConfig::Describe(TypeDescription<BuildABundlePurchasePopupConfig> type) {
    // A Field and not State, so the rewards aren't left to code alone.
    type.Base<EventPopupConfig>().Field<&BuildABundlePurchasePopupConfig::Rewards>("Rewards");
}
// Adds no members of its own; the event's ID comes with the base's description.
void DailySpecialsPopupConfig::Describe(TypeDescription<DailySpecialsPopupConfig> type) {
    type.Base<EventPopupConfig>();
}
void PiggyBankPopupConfig::Describe(TypeDescription<PiggyBankPopupConfig> type) {
    // State, because it tells how this one opening came about, which is known only when the popup
    // is opened.
    type.Base<EventPopupConfig>().State<&PiggyBankPopupConfig::OpenedFromBadge>("OpenedFromBadge");
}
// Both numbers are Fields, unlike the flag of PiggyBankPopupConfig above.
void PiggyBankInfoPopupConfig::Describe(TypeDescription<PiggyBankInfoPopupConfig> type) {
    type.Base<EventPopupConfig>()
        .Field<&PiggyBankInfoPopupConfig::CoinsPerWinBase>("CoinsPerWinBase")
        .Field<&PiggyBankInfoPopupConfig::FirstAttemptMultiplier>("FirstAttemptMultiplier");
}
void PrizeShopPopupConfig::Describe(TypeDescription<PrizeShopPopupConfig> type) { type.Base<EventPopupConfig>(); }
void WinStreakPopupConfig::Describe(TypeDescription<WinStreakPopupConfig> type) {
    type.Base<EventPopupConfig>().Field<&WinStreakPopupConfig::ShowProgressAnimation>("ShowProgressAnimation");
}
void ModularFlyerPopupConfig::Describe(TypeDescription<ModularFlyerPopupConfig> type) {
    // The described name begins with a capital although the member doesn't, so a search for one
    // spelling can miss the other.
    type.Base<EventPopupConfig>().State<&ModularFlyerPopupConfig::isAutoPopup>("IsAutoPopup");
}
void PVPPopupConfig::Describe(TypeDescription<PVPPopupConfig> type) { type.Base<EventPopupConfig>(); }
void AirshipChaseProgressPopupConfig::Describe(TypeDescription<AirshipChaseProgressPopupConfig> type) {
    // Goes through PVPPopupConfig, which in turn names EventPopupConfig, so the chain of
    // descriptions still reaches the ID.
    type.Base<PVPPopupConfig>();
}
void BiscaneClimbStartPopupConfig::Describe(TypeDescription<BiscaneClimbStartPopupConfig> type) {
    // An enum, whose values are described by name at the end of the file. A new value needs an
    // entry there, too.
    type.Base<EventPopupConfig>().Field<&BiscaneClimbStartPopupConfig::uiFlowSource>("uiFlowSource");
}
// The base named here is PopupConfig, so this description doesn't bring in the ID that
// EventPopupConfig describes.
void BingoV2InfoPopupConfig::Describe(TypeDescription<BingoV2InfoPopupConfig> type) { type.Base<PopupConfig>(); }
void ColorScrambleLastChanceTokenPopupConfig::Describe(TypeDescription<ColorScrambleLastChanceTokenPopupConfig> type) {
    type.Base<EventPopupConfig>()
        .Field<&ColorScrambleLastChanceTokenPopupConfig::TokenReward>("TokenReward")
        .Field<&ColorScrambleLastChanceTokenPopupConfig::CoinCost>("CoinCost")
        .Field<&ColorScrambleLastChanceTokenPopupConfig::AdEnabled>("AdEnabled");
}
void KenoJackpotPopupConfig::Describe(TypeDescription<KenoJackpotPopupConfig> type) {
    // The outcome of a game, so it is State that code sets for the opening.
    type.Base<EventPopupConfig>().State<&KenoJackpotPopupConfig::WonJackpot>("WonJackpot");
}
void KenoCardResultsPopupConfig::Describe(TypeDescription<KenoCardResultsPopupConfig> type) {
    type.Base<EventPopupConfig>();
}
void NewMechanicsRevealInfoPopupConfig::Describe(TypeDescription<NewMechanicsRevealInfoPopupConfig> type) {
    // The described string has to be kept in step with the member by hand, as it isn't derived
    // from it.
    type.Base<EventPopupConfig>().Field<&NewMechanicsRevealInfoPopupConfig::ShouldTriggerEventScreenOnClose>(
        "ShouldTriggerEventScreenOnClose");
}
void SuperRainbowCakePortalPopupConfig::Describe(TypeDescription<SuperRainbowCakePortalPopupConfig> type) {
    // Its values, Open and Close, are described by name at the end of the file.
    type.Base<EventPopupConfig>().Field<&SuperRainbowCakePortalPopupConfig::portalType>("portalType");
}
void HintWordsInfoPopupConfig::Describe(TypeDescription<HintWordsInfoPopupConfig> type) {
    // State, whereas the similar flag of NewMechanicsRevealInfoPopupConfig is a Field: whether
    // another popup follows this one is decided by the code that opens it.
    type.Base<EventPopupConfig>().State<&HintWordsInfoPopupConfig::DisplayProgressPopupOnClose>(
        "DisplayProgressPopupOnClose");
}

// These are described alone. Configurations that are described together with their asset class
// belong in the POPUP_WITH_ASSET list below, and a class should stand in just one of the two.
DESCRIBED_TYPE(AirshipChaseProgressPopupConfig, "Tarrowby.AirshipChaseProgressPopupConfig")
DESCRIBED_TYPE(BingoV2InfoPopupConfig, "Tarrowby.BingoV2InfoPopupConfig")
DESCRIBED_TYPE(ColorScrambleLastChanceTokenPopupConfig, "Tarrowby.ColorScrambleLastChanceTokenPopupConfig")
DESCRIBED_TYPE(KenoCardResultsPopupConfig, "Tarrowby.KenoCardResultsPopupConfig")
DESCRIBED_TYPE(KenoJackpotPopupConfig, "Tarrowby.KenoJackpotPopupConfig")
DESCRIBED_TYPE(PiggyBankInfoPopupConfig, "Tarrowby.PiggyBankInfoPopupConfig")

// Of a configuration and its asset.
#define POPUP_WITH_ASSET(Config, Asset)                                                                                \
    DESCRIBED_TYPE(Config, "Tarrowby." #Config)                                                                        \
    DESCRIBED_TYPE(ScriptableEventPopupConfig<Config>, "Tarrowby." #Asset)
POPUP_WITH_ASSET(BattlePassPopupConfig, ScriptableBattlePassPopupConfig)
POPUP_WITH_ASSET(BiscaneClimbStartPopupConfig, ScriptableBiscaneClimbStartPopupConfig)
POPUP_WITH_ASSET(BuildABundlePopupConfig, ScriptableBuildABundlePopupConfig)
POPUP_WITH_ASSET(BuildABundlePurchasePopupConfig, ScriptableBuildABundlePurchasePopupConfig)
POPUP_WITH_ASSET(DailySpecialsPopupConfig, ScriptableDailySpecialsPopupConfig)
POPUP_WITH_ASSET(HintWordsInfoPopupConfig, ScriptableHintWordsInfoPopupConfig)
POPUP_WITH_ASSET(ModularFlyerPopupConfig, ScriptableModularFlyerPopupConfig)
POPUP_WITH_ASSET(NewMechanicsRevealInfoPopupConfig, ScriptableNewMechanicsRevealInfoPopupConfig)
POPUP_WITH_ASSET(PVPPopupConfig, ScriptablePVPPopupConfig)
POPUP_WITH_ASSET(PiggyBankPopupConfig, ScriptablePiggyBankPopupConfig)
POPUP_WITH_ASSET(PrizeShopPopupConfig, ScriptablePrizeShopPopupConfig)
POPUP_WITH_ASSET(SuperRainbowCakePortalPopupConfig, ScriptableSuperRainbowCakePortalPopupConfig)
POPUP_WITH_ASSET(WinStreakPopupConfig, ScriptableWinStreakPopupConfig)
#undef POPUP_WITH_ASSET

DESCRIBED_ENUM(BiscaneClimbStartPopupConfig::UiFlowSource, "Tarrowby.BiscaneClimbStartPopupConfig.UiFlowSource",
               {"Badge", BiscaneClimbStartPopupConfig::UiFlowSource::Badge},
               {"MapProgressEvent", BiscaneClimbStartPopupConfig::UiFlowSource::MapProgressEvent})
DESCRIBED_ENUM(SuperRainbowCakePortalPopupConfig::PortalType, "Tarrowby.SuperRainbowCakePortalPopupConfig.PortalType",
               {"Open", SuperRainbowCakePortalPopupConfig::PortalType::Open},
               {"Close", SuperRainbowCakePortalPopupConfig::PortalType::Close})

}
