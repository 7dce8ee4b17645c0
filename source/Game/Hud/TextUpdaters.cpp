/*
 * Keeps labels in step with the player's coins, hearts, the time of an unlimited booster and the
 * current level. The coin and heart labels follow an inventory currency through SetTarget and
 * leave out secret amounts, which the player hasn't been shown yet. A loss of coins is written at
 * once by UpdateText, while a gain waits in OnUpdate until popups are out of the way and then
 * flies in or is set by Bind. Changes to the hearts set a flag that OnLateUpdate works off, at
 * once or at the end of the frame.
 */
#include "Game/Hud/TextUpdaters.h"

#include "Game/Events/WorldEvents.h"
#include "Game/Levels/LevelDataPayload.h"
#include "Game/Player/Inventory.h"
#include "Game/Player/User.h"
#include "Game/Player/Wallet/Hearts.h"
#include "Game/Rewards/UnseenRewards.h"

#include "Engine/Rewards/UnifiedRewardPopupConfig.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/SecondTicker.h"
#include "Engine/Sound/SoundService.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Engine/UI/Text/TranslationService.h"
#include "Engine/Utilities/DateTimeUtil.h"
#include "Engine/Utilities/TimeFormat.h"
#include "Foundation/Describe.h"
#include "Hostside/Animation/ClipPlayer.h"
#include "Hostside/Animation/TweenSequence.h"
#include "Hostside/Canvas/Canvas.h"
#include "Hostside/Frames/FrameTime.h"
#include "Hostside/Scene/Instantiate.h"

namespace Tarrowby {

using Norvex::Observable;
using Norvex::ServiceRef;
using Norvex::Services;
using Norvex::TimeFormat;

void LabelTextUpdater::UpdateText(const std::string &text) {
    // An unchanged text plays no clip, so callers can write the same number again.
    if (!textComponent || textComponent->Text() == text)
        return;
    const auto clips = textComponent->GetComponent<ClipPlayer>();
    // Filling an empty label doesn't count as a change worth the clip. This is tested before
    // SetText, while the label still holds the old text.
    if (clips && clips->IsActiveAndEnabled() && !textComponent->Text().empty())
        clips->Play();
    textComponent->SetText(text);
}

ICurrency *UserTextUpdater::CurrencyOf(std::string_view key) {
    return ServiceRef<User>()->GetComponent<Inventory>()->GetCurrency(key);
}

int32_t UserTextUpdater::SecretAmount(std::string_view reward) const {
    return GetComponentInParent<Norvex::AbstractPopup>() ? 0 : UnseenRewards::SecretAmount(reward);
}

// --- Coins ---

void CoinsTextUpdater::OnCreated() {
    _coins = CurrencyOf(Store::Currencies::COINS);
    SetTarget(_coins.Get());
    componentBinder = GetComponentInParent<Norvex::IComponentBinder>();
    if (componentBinder)
        componentBinder->RegisterComponentToBind(*this);
    Services::Event()->AddEventHandler<Norvex::PopupClosedEvent>(this, &CoinsTextUpdater::OnPopupClosed);
}

void CoinsTextUpdater::OnDestroyed() {
    UserTextUpdater::OnDestroyed();
    if (componentBinder)
        componentBinder->UnregisterComponentToBind(*this);
}

// Ends the wait for new coins and takes the current count as both known and shown. OnUpdate
// measures later gains against known.
void CoinsTextUpdater::Bind() {
    secondsInView.reset();
    areSeen = false;
    if (_coins)
        Show(known = Count());
}

void CoinsTextUpdater::Show(int32_t count) {
    shown = count;
    LabelTextUpdater::UpdateText(std::to_string(count));
}

// Returns the coins to show: all but the secret ones, which the player hasn't been shown yet. Secret coins are spent
// first, so the label never falls while the player still has as many coins as it shows.
int32_t CoinsTextUpdater::Count() const {
    const int32_t quantity = _coins->Quantity();
    // With 150 coins, 50 of them secret, and 100 shown, this is max(100, 100) = 100. After
    // spending 30 it is max(70, 100) = 100, and after spending 60 in all, max(40, 90) = 90.
    return std::max(quantity - SecretAmount(Store::Currencies::COINS), std::min(quantity, shown.value_or(0)));
}

std::string CoinsTextUpdater::BuildString(Observable &) const { return std::to_string(Count()); }

// Shows at once that coins are gone. New coins are shown by OnUpdate.
void CoinsTextUpdater::UpdateText(const std::string &) {
    // The text passed in isn't used, as Bind counts afresh. Otherwise new coins are still waiting,
    // and known must fall with the count, or OnUpdate would miss a later gain: with 100 shown and
    // 150 known, spending 20 makes known 130, so a rise to 140 is noticed.
    if (!shown || Count() <= *shown)
        Bind();
    else
        known = std::min(known, Count());
}

// The popup that holds this label doesn't cover it.
bool CoinsTextUpdater::IsCovered() const {
    const auto popups = Services::Popup();
    return popups->Showing() && popups->CurrentPopup() != GetComponentInParent<Norvex::AbstractPopup>();
}

static bool ShowsRewards(const std::shared_ptr<Norvex::PopupConfig> &popup) {
    return dynamic_cast<const Norvex::UnifiedRewardPopupConfig *>(popup.get());
}

void CoinsTextUpdater::OnPopupClosed(Norvex::PopupClosedEvent &event) {
    // A closing popup matters only while new coins wait, which is when secondsInView is set. Once
    // true, areSeen stays so until Bind or the next gain sets it anew.
    areSeen = areSeen || (secondsInView && (ShowsRewards(event.PopupConfig) || event.Popup == firstCover));
}

// Coins are often granted just before a popup shows them, so new coins are shown a moment later.
void CoinsTextUpdater::OnUpdate() {
    constexpr float timeForPopupToCome = 0.2f;
    // The last value tells a reveal from a grant. When the secret amount falls, the count can rise
    // though no coins came in, and such coins count as seen already.
    const int32_t secretBefore = std::exchange(secret, SecretAmount(Store::Currencies::COINS));
    if (shown && Count() > known) {
        known = Count();
        // A wait that is already running keeps its time when more coins come, but the popup that
        // shows them is looked for anew.
        secondsInView = secondsInView.value_or(0);
        firstCover = nullptr;
        areSeen = secret < secretBefore;
    }
    if (!secondsInView)
        return;
    const bool isCovered = IsCovered();
    if (isCovered && !firstCover && !areSeen)
        firstCover = Services::Popup()->CurrentPopup();
    // The player has seen the new coins, and can see the label behind this popup. So the label is updated at once.
    if (isCovered && areSeen && !ShowsRewards(Services::Popup()->CurrentPopupConfig()))
        return Bind();
    // A popup over the label sets the time back to 0 without ending the wait. So the label must be
    // in view for 0.2 seconds on end, about 12 frames at 60 per second.
    secondsInView = isCovered ? 0 : *secondsInView + FrameTime::Delta();
    if (*secondsInView < timeForPopupToCome)
        return;
    // Cleared before the flight, or the next update would start another one.
    secondsInView.reset();
    if (flyingCoin)
        FlyIn();
    else
        Bind();
}

// Sends five copies of the template, 0.07 seconds apart. Each grows for 0.12 seconds and then
// flies for 0.45, so the first lands after 0.57 seconds and the last after 0.28 + 0.57 = 0.85. The
// first landing already brings the full number.
void CoinsTextUpdater::FlyIn() {
    constexpr int coins = 5;
    constexpr float secondsBetween = 0.07f, secondsOfFlight = 0.45f;
    const Vector3 start = Canvas::Of(*this)->Root()->GetTransform()->Position();
    for (int i = 0; i < coins; ++i) {
        SceneObject *coin = Instantiate(flyingCoin, flyingCoin->GetTransform()->Parent());
        Transform *flight = coin->GetTransform();
        // Read before the copy is moved and shrunk, while it still has the place and size to end
        // with.
        const Vector3 end = flight->Position(), size = flight->LocalScale();
        const Vector3 bend(start.x + (end.x - start.x) * 0.2f, start.y + (end.y - start.y) * 0.6f, end.z);
        flight->SetPosition({start.x, start.y, end.z});
        flight->SetLocalScale(Vector3::Zero);
        coin->SetActive(true);
        // The count is captured when the flight starts. If 150 was captured and the label has
        // risen to 170 since, the max keeps a late coin from pulling it back.
        TweenSequence()
            .SetDelay(secondsBetween * float(i))
            .Append(TweenStep::Scale(flight, size * 1.5f, 0.12f))
            .Append(TweenStep::MoveAlong(flight, {bend, end}, secondsOfFlight).SetEase(EaseKind::InQuad))
            .Join(TweenStep::Scale(flight, size, secondsOfFlight))
            .OnEnded({this, [this, coin = Ref<SceneObject>(coin), count = known] {
                          Destroy(coin);
                          // Shows no more than the player still has: he may have spent coins during the flight.
                          Show(std::min(std::max(count, *shown), Count()));
                      }});
    }
    Services::Sound()->PlaySound(flyingSound.Get());
}

// --- Hearts ---

void HeartsTextUpdater::OnCreated() {
    Norvex::TranslationService::WhenLocaleChanges(Delegate(this, &HeartsTextUpdater::UpdateTimerText));
    hearts = dynamic_cast<Hearts *>(CurrencyOf(Store::Currencies::HEARTS));
    SetTarget(hearts.Get());
    OnLateUpdate();
}

// Updates the texts. While hearts are unlimited, this waits for the end of the frame: otherwise the texts could show
// new unlimited time before the popup that announces it.
void HeartsTextUpdater::UpdateFromTarget(Observable &) {
    areTextsDue = true;
    if (hearts->ModifierTimeLeft() <= 0)
        OnLateUpdate();
}

void HeartsTextUpdater::OnLateUpdate() {
    const int32_t secretBefore = std::exchange(secret, SecretAmount(UnlimitedRewardsType::UNLIMITED_LIVES));
    // A change of the secret amount alone also needs new texts, as the currency itself may not
    // have changed then.
    if (std::exchange(areTextsDue, false) || secret != secretBefore)
        UpdateTexts();
}

std::string HeartsTextUpdater::BuildString(Observable &) const {
    return UnlimitedSeconds() > 0 ? "" : std::to_string(hearts->Quantity());
}

// The secret part is in minutes: with 5400 seconds left and 30 secret minutes, 5400 - 1800 = 3600
// seconds are shown.
int64_t HeartsTextUpdater::UnlimitedSeconds() const { return hearts->ModifierTimeLeft() - 60 * int64_t(secret); }

void HeartsTextUpdater::UpdateTexts() {
    if (!timerTag || !hearts)
        return;
    UpdateTimerText();
    // This must be the base class's version. The override here would set the flag again and,
    // without unlimited hearts, come back to this method without end.
    UserTextUpdater::UpdateFromTarget(*hearts);
    if (textComponent)
        textComponent->SetEnabled(UnlimitedSeconds() <= 0);
    if (infiniteText)
        infiniteText->SetEnabled(UnlimitedSeconds() > 0);
}

void HeartsTextUpdater::UpdateTimerText() {
    if (!timerTag || !hearts)
        return;
    // Unlimited time goes before the wait for the next heart. A negative wait selects the text for
    // full hearts, while 0 is still written as a time.
    const int64_t unlimited = UnlimitedSeconds(), seconds = unlimited > 0 ? unlimited : hearts->SecondsUntilNextHeart();
    timerTag->SetText(seconds >= 0 ? TimeFormat::SecondsToStandardizedHumanReadable(seconds)
                                   : Services::Translation()->Translate(fullText));
}

// --- Boosters and levels ---

void UnlimitedBoosterTextUpdater::OnCreated() {
    Services::Event()->AddEventHandler<MapReady>(this, &UnlimitedBoosterTextUpdater::UpdateState);
}

void UnlimitedBoosterTextUpdater::UpdateState() {
    state = ServiceRef<Norvex::ITimeboxService>()->GetEvent(unlimitedBoosterName);
}

void UnlimitedBoosterTextUpdater::UpdateText() {
    // Until MapReady has come or UpdateState was called, there is no timebox and nothing is
    // written.
    if (!state || !state->IsActive() || !textComponent)
        return;
    const int64_t seconds = state->EndTime() - Norvex::DateTimeUtil::GetUnixTime();
    if (seconds < 0)
        return;
    textComponent->SetText(TimeFormat::SecondsToHumanReadable(seconds));
    Norvex::SecondTicker::Follow({this, &UnlimitedBoosterTextUpdater::UpdateText});
}

void LevelNumberTextFormatter::OnCreated() {
    // The label's own text is the pattern and is overwritten by the result, so a second call would
    // find no {0} to fill.
    text->SetText(Format(text->Text(), ServiceRef<ILevelDataPayload>()->CurrentLevel()));
}

void LabelTextUpdater::Describe(TypeDescription<LabelTextUpdater> type) {
    type.Base<Norvex::Components::UI::TextUpdater<Label>>();
}
void UserTextUpdater::Describe(TypeDescription<UserTextUpdater> type) { type.Base<LabelTextUpdater>(); }
void CoinsTextUpdater::Describe(TypeDescription<CoinsTextUpdater> type) {
    type.Base<UserTextUpdater>().Fields<&CoinsTextUpdater::flyingCoin, &CoinsTextUpdater::flyingSound>();
}
void HeartsTextUpdater::Describe(TypeDescription<HeartsTextUpdater> type) {
    type.Base<UserTextUpdater>()
        .Fields<&HeartsTextUpdater::fullText, &HeartsTextUpdater::timerTag, &HeartsTextUpdater::infiniteText>();
}
void UnlimitedBoosterTextUpdater::Describe(TypeDescription<UnlimitedBoosterTextUpdater> type) {
    type.Base<Component>()
        .Fields<&UnlimitedBoosterTextUpdater::unlimitedBoosterName, &UnlimitedBoosterTextUpdater::textComponent>();
}
void LevelNumberTextFormatter::Describe(TypeDescription<LevelNumberTextFormatter> type) {
    type.Base<Component>().Fields<&LevelNumberTextFormatter::text>();
}
DESCRIBED_TYPE(CoinsTextUpdater, "Tarrowby.CoinsTextUpdater")
DESCRIBED_TYPE(HeartsTextUpdater, "Tarrowby.HeartsTextUpdater")
DESCRIBED_TYPE(UnlimitedBoosterTextUpdater, "Tarrowby.UnlimitedBoosterTextUpdater")
DESCRIBED_TYPE(LevelNumberTextFormatter, "Tarrowby.LevelNumberTextFormatter")

}
