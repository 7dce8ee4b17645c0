/*
 * Holds the model of a sale of two offers, the reading of its settings, and the rules for whom and
 * when it is shown. The settings are parsed into DualOffersGemCustomData, which throws if a
 * required one is missing; the two validators catch that and answer no. A sale ends in one of two
 * ways: TerminateEvent when its time is up, or SetStateToComplete when an offer has been bought.
 * The popup, which DualOffersGemUiFlow queues, records when it was shown, and the cooldown is
 * measured from there.
 */
#include "Game/LiveEvents/TwoOffers/DualOffersGemModel.h"

#include "Game/Configuration/Constants/Currencies.h"
#include "Game/EventKit/Components/ScriptableStartGemModelValidator.h"
#include "Game/EventKit/EventSettings.h"
#include "Game/EventKit/EventValidators.h"
#include "Game/EventKit/Flow/EventUIFlow.h"
#include "Game/EventKit/Gem/GemServiceWrapper.h"
#include "Game/Events/PurchaseEvents.h"
#include "Game/Player/Inventory.h"
#include "Game/Player/Records/OfferRecords.h"
#include "Game/Player/User.h"
#include "Game/Store/PurchaseNote.h"

#include "Engine/Services/AsyncService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/CaughtExceptionLogger.h"
#include "Engine/Utilities/TimeFormat.h"
#include "Foundation/Describe.h"
#include "Foundation/Lenient.h"
#include "Foundation/TimeLeft.h"

namespace Tarrowby {

using namespace Norvex;
using Keys = DualOffersGemConstants;

// --- The settings ---

template <typename T>
static T Required(const Dictionary &data, std::string_view key) {
    // A null value is treated like a missing one. The error names the key, so that the log shows
    // which setting is wrong.
    const Value value = ValueAt(data, key);
    if (value.IsNull())
        throw MissingKeyError("The sale of two offers lacks its setting " + std::string(key));
    return Convert<T>(value);
}

DualOffersGemCustomData::Offer::Offer(const Dictionary &data)
    : Sku(Required<std::string>(data, Keys::SKU)), ValueTimes(Required<float>(data, Keys::VALUE_TIMES)) {
    // An empty list of rewards is accepted, but a missing one throws, as do a missing sku and
    // value_times.
    for (const Value &reward : Required<List>(data, Keys::REWARDS))
        rewards.emplace_back().FromObject(reward);
}

DualOffersGemCustomData::DualOffersGemCustomData(const Dictionary &data)
    : MaxCoinToDisplay(Required<int32_t>(data, Keys::MAX_COIN_TO_DISPLAY)),
      offerLeft(Required<Dictionary>(data, Keys::OFFER_LEFT)),
      offerRight(Required<Dictionary>(data, Keys::OFFER_RIGHT)),
      themeKey(Required<std::string>(data, Keys::THEME_KEY)) {
    // These two settings may be absent. The defaults then hold: a cooldown of 1'200'000
    // milliseconds, which is 20 minutes, and no question before a purchase.
    if (data.Has(Keys::MAX_POPUP_COOLDOWN_MS))
        MaxPopupCoolDownMS = Required<int64_t>(data, Keys::MAX_POPUP_COOLDOWN_MS);
    if (data.Has(Keys::ARE_YOU_SURE_ON))
        areYouSureOn = Required<bool>(data, Keys::ARE_YOU_SURE_ON);
}

// --- The sale ---

void DualOffersGemModel::Initialize(UserEvent userEvent) {
    AbstractGemModel::Initialize(std::move(userEvent));
    // Registered before the checks below, so that an item granted from now on can complete the
    // sale.
    Services::Event()->AddEventHandler<UnawaitedItemGranted>(this, &DualOffersGemModel::OnUnawaitedItemGranted);
    // If time is left, a recorded payment for this sale completes it. Remove also takes the id off
    // the record, so that one payment counts once. Completion waits for the next frame, when
    // Initialize has returned.
    if (TimeLeft() < 1)
        TerminateEvent();
    else if (ServiceRef<User>()->GetComponent<OfferData>()->PaidEvents().Remove(Id()))
        Services::Async()->OnNextFrame(Delegate(this, &DualOffersGemModel::SetStateToComplete));
}

void DualOffersGemModel::InitializeComponents() {
    // The exchange returns the old flag and sets it in one step. Only the first call reaches the
    // base class, even if that call leads to another one.
    if (!std::exchange(initializedComponents, true))
        AbstractGemModel::InitializeComponents();
}

// The cached time is in seconds, hence the factor: 90 becomes 90'000.
int64_t DualOffersGemModel::TimeCachedNowInMS() { return TimeFormat::NowCached() * 1000; }

bool DualOffersGemModel::DualOffersPopupCoolDownOver() const {
    // The comparison is strict: with the default, the popup must wait until more than 1'200'000
    // milliseconds have passed. A sale whose popup hasn't been shown has the time stamp 0, which
    // lies so far back that the cooldown is over. Throws if the settings can't be read.
    return GetGemEventData<DualOffersGemCustomData>().MaxPopupCoolDownMS <
           TimeSince(lastShownTimeStamp, TimeCachedNowInMS());
}

const std::string &DualOffersGemModel::CurrentThemeKey() const {
    // The key is taken from the settings at the first call and kept, which is why the member is
    // mutable. A key set by SetCurrentThemeKey before that prevents the reading altogether.
    if (!currentThemeKey)
        currentThemeKey = GetGemEventData<DualOffersGemCustomData>().themeKey;
    return *currentThemeKey;
}

ScriptableDualOffersTheme *DualOffersGemModel::GetOffersTheme(std::string_view key) const {
    const auto *themes = GetComponent<DualOffersThemeInstaller>();
    // Null has two causes: the model has no installer, or the installer has no theme for the key.
    // The popup handles both with its default theme.
    return themes ? themes->GetScriptableDualOffersTheme(key) : nullptr;
}

std::optional<std::vector<std::string>> DualOffersGemModel::GetAvailableThemeKeys() const {
    const auto *themes = GetComponent<DualOffersThemeInstaller>();
    return themes ? std::optional(themes->GetAvailableThemeKeys()) : std::nullopt;
}

void DualOffersGemModel::TerminateEvent() {
    // The badge and the popup also call this after a purchase, which has already completed the event.
    if (GemUserEvent()->State != GemUserEventState::InProgress)
        return;
    // A failure is only logged. Nothing here changes the state, so a later call can try again as
    // long as the event is InProgress.
    Client().Complete(*this, {}, {this, [this] {
                                      TypedLogger().Warn("Attempt to Complete gem Model failed. EventId: {0}",
                                                         GemUserEvent()->Id);
                                  }});
}

void DualOffersGemModel::SetStateToComplete() {
    // Once the state is Completed, TerminateEvent returns at its first check, and the badge
    // removes itself at its next UpdateTimer.
    MoveTo(GemUserEventState::Completed, "DualOffersGemModel SetStateToComplete Fail");
}

// Ends the sale, too, when one of its offers is granted late, such as after a restart.
void DualOffersGemModel::OnUnawaitedItemGranted(UnawaitedItemGranted &event) {
    // The purchase note carries the id of the sale, which DualOffersSaleLayout wrote into it.
    // Items from other purchases don't match, and a sale that has already ended is left alone.
    if (GemUserEvent()->State == GemUserEventState::InProgress && PurchaseNote::Of(event.Item.get()).event == Id())
        SetStateToComplete();
}

void DualOffersGemModel::Describe(TypeDescription<DualOffersGemModel> type) {
    // Both sides share this description. Its keys must match those in DualOffersGemConstants, by
    // which the settings are read.
    const EventSettings offer =
        EventSettings().Has<std::string>("sku").Has<float>("value_times").Has<List>("rewards", RewardSettings());
    type.Base<AbstractGemModel>().Mark(EventSettings()
                                           .Reads<DualOffersGemCustomData>()
                                           .Has<int32_t>("maxCoinToDisplay")
                                           .Has<int64_t>("maxPopupCoolDownMs")
                                           .Has<Dictionary>("offer_left", offer)
                                           .Has<Dictionary>("offer_right", offer)
                                           .Has<std::string>("theme_key")
                                           .Has<bool>("are_you_sure_on"));
}
DESCRIBED_TYPE(DualOffersGemModel, "Tarrowby.DualOffersGemModel")

// --- For which players, and when ---

static bool IsForThisPlayer(const DualOffersGemModel &sale) {
    const int32_t coins =
        ServiceRef<User>()->GetComponent<Inventory>()->GetCurrency(Store::Currencies::COINS)->Quantity();
    // The limit itself still counts: with a maximum of 500, a player with 500 coins sees the sale
    // and one with 501 doesn't. Throws if the settings can't be read, so both callers catch.
    return sale.GetGemEventData<DualOffersGemCustomData>().MaxCoinToDisplay >= coins;
}

// Lets the sale begin for players with few enough coins. Ignores autoStart of the base class.
class ScriptableStartDualOffersGemModelValidator final : public ScriptableStartGemModelValidator {
public:
    bool IsDataValid(const StartGemModelContext &context) override {
        const auto *sale = dynamic_cast<const DualOffersGemModel *>(context.GemModel);
        try {
            // A model of another type, or none at all, is not valid here.
            return sale && IsForThisPlayer(*sale);
        } catch (...) {
            CaughtExceptionLogger::Error<ScriptableStartDualOffersGemModelValidator>();
            return false;
        }
    }
    static void Describe(TypeDescription<ScriptableStartDualOffersGemModelValidator> type) {
        type.Base<ScriptableStartGemModelValidator>();
    }
};
DESCRIBED_TYPE(ScriptableStartDualOffersGemModelValidator, "Tarrowby.ScriptableStartDualOffersGemModelValidator")

// Whether the popup may open by itself.
RULE_VALIDATOR(DualOffersPopupSequencerValidator, ValidatedEventRule, DualOffersGemModel &sale) {
    try {
        // The number of coins is checked again, since it may have changed after the sale began.
        // The cooldown applies to this automatic opening.
        return IsForThisPlayer(sale) && sale.DualOffersPopupCoolDownOver() && sale.IsActive();
    } catch (...) {
        CaughtExceptionLogger::Error<DualOffersPopupSequencerValidator>();
        return false;
    }
}

// Shows the sale's popup.
class DualOffersGemUiFlow final : public EventPopupUIFlow, public IDefaultPopupFlow {
public:
    static void Describe(TypeDescription<DualOffersGemUiFlow> type) {
        type.Base<EventPopupUIFlow>().Fields<&DualOffersGemUiFlow::mainPopupConfig>();
    }

private:
    // The flow consists of this one popup.
    void CreateQueue() override { EnqueueCopyOf(mainPopupConfig); }

    PopupTemplate mainPopupConfig;
};
DESCRIBED_TYPE(DualOffersGemUiFlow, "Tarrowby.DualOffersGemUiFlow")

}
