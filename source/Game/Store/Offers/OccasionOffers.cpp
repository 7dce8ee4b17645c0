/*
 * Picks the bundle for a player who is out of moves or about to start a level. Both offers take
 * the most urgent requirements that pass their checks, choose a layout by what the player has paid
 * so far, write its values into the requirements and return them only if they are valid then. Two
 * pauses hold an offer back: a timebox, whose timer is reset when the offer is about to be shown,
 * and a timestamp in the player's data, which is moved by the purchase cooldown. The validator at
 * the end lets the popup before a level appear only if that offer has something to show.
 */
#include "Game/Store/Offers/OccasionOffers.h"

#include "Game/Adverts/IVideoAdService.h"
#include "Game/Configuration/Constants/StoreConstants.h"
#include "Game/Configuration/Constants/TimeboxNames.h"
#include "Game/Configuration/WendalSmallFeatureConfig.h"
#include "Game/Levels/LevelDataPayload.h"
#include "Game/OutOfMoves/IDesperateBuyManager.h"
#include "Game/OutOfMoves/TryAgainAdvert.h"
#include "Game/Player/Records/OfferRecords.h"
#include "Game/Player/Stats.h"
#include "Game/Player/User.h"
#include "Game/UI/CanvasViewType.h"
#include "Game/UI/Validators/ValidatorRules.h"

#include "Engine/LiveEvents/ITimeboxService.h"
#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Engine/Utilities/DateTimeUtil.h"
#include "Foundation/Describe.h"
#include "Foundation/Lenient.h"

namespace Tarrowby {

using namespace Norvex;

static bool IsTimeboxActive(std::string_view id) { return ServiceRef<ITimeboxService>()->GetEvent(id)->IsActive(); }

static const OfferData &OfferState() { return *ServiceRef<User>()->GetComponent<OfferData>(); }

static PurchaseStats PlayersPurchases() { return ServiceRef<User>()->GetComponent<Stats>()->Purchase(); }

// The average per purchase, for example 7.5 for 30 dollars in 4 purchases. Without purchases it is
// 0, which also avoids a division by zero.
static float AveragePaid(const PurchaseStats &stats) {
    const int64_t count = stats.LifetimeDollarPurchaseCount();
    return count > 0 ? stats.LifetimeDollarsSpent() / float(count) : 0;
}

// Stands in for the amount paid where the payer type is neutral, so the configuration decides
// which bundle these players get.
static float NeutralValue() { return Services::Config()->Get<WendalSmallFeatureConfig>()->neutralPayerTypeValue; }

template <typename T>
static T CustomValue(const OfferRequirements &requirements, std::string_view key, T otherwise) {
    // The fallback is used whenever the custom data yields no value for the key.
    return Lenient<T>(requirements.customData, key).value_or(otherwise);
}

// Replaces values of the offer by those that the custom data has for this layout. They stay until the configuration is
// read again.
static void ApplyLayout(OfferRequirements &requirements, std::string_view layoutId) {
    // Without a dictionary under this id, the configured layout stays as it is.
    if (const Dictionary layout = DictionaryAt(requirements.customData, layoutId))
        requirements.offersProductLayout.FromObject(layout);
}

// --- Out of moves ---

namespace {
// The order matters, since ChooseLayout picks by index: the first for players who never paid, the
// second up to the pivot, the third above it.
constexpr std::string_view DESPERATE_BUY_LAYOUTS[] = {"bundle_desperate_buy_1", "bundle_desperate_buy_2",
                                                      "bundle_desperate_buy_3"};
constexpr std::string_view DESPERATE_BUY_TIMEBOX = TimeboxEventType::DESPERATE_BUY_OFFER;
constexpr std::string_view HARD_EXTREME_TIMEBOX = TimeboxEventType::HARD_EXTREME_OFFER;
}

const OfferRequirements *DesperateBuyOffer::TryGetHighestPriorityOfferReqs(std::string_view location) {
    const ServiceRef<IDesperateBuyManager> moves;
    // Either pause is enough. A timestamp equal to the current time still counts as a pause.
    const bool rests = IsTimeboxActive(DESPERATE_BUY_TIMEBOX) ||
                       OfferState().DesperateBuyCooldownCompleteTimestamp() >= DateTimeUtil::GetUnixTime();
    // The tier index starts at 0 while the configured attempts start at 1. Requirements without
    // the value suit index 0, and a value of 3 suits index 2.
    const auto qualifies = [&](const std::string &id, const OfferRequirements &requirements) {
        return PassesDefaultChecks(location, id, requirements) && !rests &&
               CustomValue(requirements, "shownAfterAttemptsMade", 1) == moves->CurrentTierIndex() + 1;
    };
    // The result can be changed, because ApplyLayout writes into these very requirements and not
    // into a copy.
    OfferRequirements *best = FindMostUrgent(qualifies);
    if (!best)
        return nullptr;
    // While the player can watch an advert for moves, the bundle isn't offered.
    if (moves->MovesInBundleIntegrationActive() && TryAgainAdvert::HasNoMovesLeft() &&
        ServiceRef<IVideoAdService>()->CanPlay())
        return nullptr;
    // Comes before the validity check, so that the check is made on the requirements as they will
    // be used.
    ApplyLayout(*best, ChooseLayout(*best));
    return best->IsValid() ? best : nullptr;
}

// Compares either the total spent with the first pivot or the average per purchase with the
// second, as the custom data says. Lapsed players are judged by their history like active ones.
// Unknown payer types get an empty text.
std::string_view DesperateBuyOffer::ChooseLayout(const OfferRequirements &requirements) {
    const PurchaseStats stats = PlayersPurchases();
    const bool byAverage = CustomValue(requirements, "compareByAverageTransactionValue", false);
    float value = 0;
    switch (stats.PayerType()) {
    case PayerType::NonPayer:
        return DESPERATE_BUY_LAYOUTS[0];
    case PayerType::Lapsed:
    case PayerType::Active:
        value = byAverage ? AveragePaid(stats) : stats.LifetimeDollarsSpent();
        break;
    case PayerType::Neutral:
        value = NeutralValue();
        break;
    default:
        return {};
    }
    const int32_t pivot = byAverage ? requirements.pivotDollarsAmount2 : requirements.pivotDollarsAmount1;
    // A pivot that isn't positive becomes 10. A value equal to the pivot still gets the second
    // bundle: with a pivot of 20, 20 dollars lead to the second and 21 to the third.
    return DESPERATE_BUY_LAYOUTS[value > float(pivot > 0 ? pivot : 10) ? 2 : 1];
}

// Never shortens a pause that is already running. At time 1000, a cooldown of 60 turns a stored
// 1020 into 1060 but leaves a stored 1500 alone.
void DesperateBuyOffer::UpdatePurchaseCooldownTimestamp(int64_t cooldown) {
    const OfferData &data = OfferState();
    data.SetDesperateBuyCooldownCompleteTimestamp(
        std::max(DateTimeUtil::GetUnixTime() + cooldown, data.DesperateBuyCooldownCompleteTimestamp()));
}

// Starts the pause that follows showing the offer, whether or not the player buys. The purchase
// cooldown is kept apart from it.
void DesperateBuyOffer::PrepareToShowOffer(std::string_view, const OfferRequirements &) {
    ResetOfferSpamTimer(OfferConstants::LegacyOffers::DESPERATE_BUY_OFFER_REQS, DESPERATE_BUY_TIMEBOX);
}

// Knows only the three ids that ChooseLayout can return.
bool DesperateBuyOffer::IsDesperateBuyOffer(std::string_view layoutId) const {
    return std::ranges::count(DESPERATE_BUY_LAYOUTS, layoutId) > 0;
}

void DesperateBuyOffer::Describe(TypeDescription<DesperateBuyOffer> type) { type.Base<BaseOffer>(); }
DESCRIBED_TYPE(DesperateBuyOffer, "Tarrowby.DesperateBuyOffer")

// --- Before a level ---

const OfferRequirements *PreLevelOffer::TryGetHighestPriorityOfferReqs(std::string_view location) {
    const ServiceRef<ILevelDataPayload> level;
    // Only the newest unlocked level counts, so replaying an earlier one brings no offer.
    const bool isAtFront = level->CurrentLevel() == ServiceRef<User>()->UnlockedLevel();
    const bool rests = IsTimeboxActive(HARD_EXTREME_TIMEBOX) ||
                       OfferState().PreLevelOfferCooldownCompleteTimestamp() >= DateTimeUtil::GetUnixTime();
    if (!isAtFront || rests || !level->GetLevelDefinition())
        return nullptr;
    const int32_t difficulty = level->DifficultyIndicator();
    // The limits apply only if both are present; with just one of them, every difficulty suits.
    // Both ends are included: 1 to 2 admits 1 and 2 but not 3.
    const auto suitsDifficulty = [&](const OfferRequirements &requirements) {
        const Dictionary &data = requirements.customData;
        if (!data || !data.Find("minDifficultyIndicator") || !data.Find("maxDifficultyIndicator"))
            return true;
        return difficulty >= CustomValue(requirements, "minDifficultyIndicator", 0) &&
               difficulty <= CustomValue(requirements, "maxDifficultyIndicator", 0);
    };
    OfferRequirements *best = FindMostUrgent([&](const std::string &id, const OfferRequirements &requirements) {
        return PassesDefaultChecks(location, id, requirements) && suitsDifficulty(requirements);
    });
    if (!best)
        return nullptr;
    // As with the other offer, the values of the layout have to be in place before the validity
    // check.
    ApplyLayout(*best, ChooseLayout(*best));
    return best->IsValid() ? best : nullptr;
}

// The difficulty selects the row and the pivot, the player's payments select the bundle in the
// row. Difficulties other than 1 and 2 have no row and give an empty text, so the configured
// layout is kept.
std::string_view PreLevelOffer::ChooseLayout(const OfferRequirements &requirements) {
    static constexpr std::string_view LAYOUTS[][3] = {
        {"bundle_hard_1", "bundle_hard_2", "bundle_hard_3"},
        {"bundle_extreme_1", "bundle_extreme_2", "bundle_extreme_3"},
    };
    const int32_t difficulty = ServiceRef<ILevelDataPayload>()->DifficultyIndicator();
    if (difficulty != 1 && difficulty != 2)
        return {};
    const auto &layouts = LAYOUTS[difficulty - 1];
    const int32_t pivot = difficulty == 1 ? requirements.pivotDollarsAmount1 : requirements.pivotDollarsAmount2;
    const PurchaseStats stats = PlayersPurchases();
    const PayerType payer = stats.PayerType();
    // Lapsed players get the same bundle as those who never paid. The out of moves offer judges
    // them by their payments instead.
    if (payer == PayerType::NonPayer || payer == PayerType::Lapsed)
        return layouts[0];
    const float value = payer == PayerType::Neutral ? NeutralValue() : AveragePaid(stats);
    // Here a value equal to the pivot already gets the third bundle. At difficulty 2 with a pivot
    // of 0, the limit is 11: an average of 10 gives "bundle_extreme_2" and 11 gives
    // "bundle_extreme_3".
    return layouts[value < float(pivot > 0 ? pivot : 11) ? 1 : 2];
}

// Keeps the later of both ends, so a short cooldown can't cut a longer one.
void PreLevelOffer::UpdatePurchaseCooldownTimestamp(int64_t cooldown) {
    const OfferData &data = OfferState();
    data.SetPreLevelOfferCooldownCompleteTimestamp(
        std::max(DateTimeUtil::GetUnixTime() + cooldown, data.PreLevelOfferCooldownCompleteTimestamp()));
}

void PreLevelOffer::PrepareToShowOffer(std::string_view, const OfferRequirements &) {
    ResetOfferSpamTimer(OfferConstants::LegacyOffers::HARD_EXTREME_OFFER_REQS, HARD_EXTREME_TIMEBOX);
}

void PreLevelOffer::Describe(TypeDescription<PreLevelOffer> type) { type.Base<BaseOffer>(); }
DESCRIBED_TYPE(PreLevelOffer, "Tarrowby.PreLevelOffer")

RULE_VALIDATOR(PreLevelOfferPopupValidator, PlainRule, ) {
    const auto popups = Services::Popup();
    const std::shared_ptr<PopupConfig> current = popups ? popups->CurrentPopupConfig() : nullptr;
    // This popup takes precedence: while it is the current one, the offer isn't even looked for.
    if (current && current->type == CanvasViewType::MULTI_USE_BOOSTER)
        return false;
    const auto offers = FindService<IOffersManager>();
    IOffer *offer = offers ? offers->TryGetOffer(OfferType::PRE_LEVEL) : nullptr;
    // Runs the whole selection, including the change of the layout, but doesn't reset the timer.
    // Asking therefore doesn't use up the offer.
    return offer && offer->TryGetHighestPriorityOfferReqs(OfferConstants::Locations::PRE_LEVEL_OFFER_POPUP);
}

}
