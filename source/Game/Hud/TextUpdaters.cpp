#include "Game/Hud/TextUpdaters.h"

#include "Game/Events/WorldEvents.h"
#include "Game/Levels/LevelDataPayload.h"
#include "Game/Player/Inventory.h"
#include "Game/Player/User.h"
#include "Game/Player/Wallet/Hearts.h"
#include "Game/UI/CanvasViewType.h"

#include "Engine/Rewards/UnifiedRewardPopupConfig.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/SecondTicker.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Engine/UI/Text/TranslationService.h"
#include "Engine/Utilities/DateTimeUtil.h"
#include "Engine/Utilities/TimeFormat.h"
#include "Foundation/Describe.h"
#include "Hostside/Animation/ClipPlayer.h"

namespace Tarrowby {

using Norvex::Observable;
using Norvex::ServiceRef;
using Norvex::Services;
using Norvex::TimeFormat;

void LabelTextUpdater::UpdateText(const std::string &text) {
    if (!textComponent || textComponent->Text() == text)
        return;
    const auto clips = textComponent->GetComponent<ClipPlayer>();
    if (clips && clips->IsActiveAndEnabled() && !textComponent->Text().empty())
        clips->Play();
    textComponent->SetText(text);
}

ICurrency *UserTextUpdater::CurrencyOf(std::string_view key) {
    return ServiceRef<User>()->GetComponent<Inventory>()->GetCurrency(key);
}

// --- Coins ---

void CoinsTextUpdater::OnCreated() {
    _coins = CurrencyOf(Store::Currencies::COINS);
    SetTarget(_coins.Get());
    componentBinder = GetComponentInParent<Norvex::IComponentBinder>();
    if (componentBinder)
        componentBinder->RegisterComponentToBind(*this);
}

void CoinsTextUpdater::OnDestroyed() {
    UserTextUpdater::OnDestroyed();
    if (componentBinder)
        componentBinder->UnregisterComponentToBind(*this);
}

void CoinsTextUpdater::Bind() {
    if (!_coins)
        return;
    shown = _coins->Quantity();
    LabelTextUpdater::UpdateText(BuildString(*_coins));
}

std::string CoinsTextUpdater::BuildString(Observable &) const { return std::to_string(_coins->Quantity()); }

void CoinsTextUpdater::UpdateText(const std::string &) {
    const std::shared_ptr<Norvex::PopupConfig> popup = Services::Popup()->CurrentPopupConfig();
    const bool paysLater =
        popup && (popup->type == CanvasViewType::STORE || popup->type == CanvasViewType::DAILY_SPINNER_POPUP);
    if (paysLater && shown && _coins->Quantity() >= *shown)
        handlers.Add<Norvex::PopupClosedEvent>(this, &CoinsTextUpdater::OnPopupClosed);
    else
        Bind();
}

// After any other popup the label waits for the next change.
void CoinsTextUpdater::OnPopupClosed(Norvex::PopupClosedEvent &event) {
    handlers.Remove();
    if (dynamic_cast<Norvex::UnifiedRewardPopupConfig *>(event.PopupConfig.get()))
        Bind();
}

// --- Hearts ---

void HeartsTextUpdater::OnCreated() {
    Norvex::TranslationService::WhenLocaleChanges(Delegate(this, &HeartsTextUpdater::UpdateTimerText));
    hearts = dynamic_cast<Hearts *>(CurrencyOf(Store::Currencies::HEARTS));
    SetTarget(hearts.Get());
}

std::string HeartsTextUpdater::BuildString(Observable &) const {
    return hearts->IsTimeModifierActive() ? "" : std::to_string(hearts->Quantity());
}

void HeartsTextUpdater::UpdateFromTarget(Observable &observable) {
    if (!timerTag)
        return;
    UpdateTimerText();
    UserTextUpdater::UpdateFromTarget(observable);
    if (textComponent)
        textComponent->SetEnabled(!hearts->IsTimeModifierActive());
    if (infiniteText)
        infiniteText->SetEnabled(hearts->IsTimeModifierActive());
}

void HeartsTextUpdater::UpdateTimerText() {
    if (!timerTag || !hearts)
        return;
    const int64_t seconds =
        hearts->IsTimeModifierActive() ? hearts->ModifierTimeLeft() : hearts->SecondsUntilNextHeart();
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
    if (!state || !state->IsActive() || !textComponent)
        return;
    const int64_t seconds = state->EndTime() - Norvex::DateTimeUtil::GetUnixTime();
    if (seconds < 0)
        return;
    textComponent->SetText(TimeFormat::SecondsToHumanReadable(seconds));
    if (!std::exchange(followsSeconds, true))
        ServiceRef<Norvex::SecondTicker>()->OnSecond.Add(Delegate(this, &UnlimitedBoosterTextUpdater::UpdateText));
}

void LevelNumberTextFormatter::OnCreated() {
    text->SetText(Format(text->Text(), ServiceRef<ILevelDataPayload>()->CurrentLevel()));
}

void LabelTextUpdater::Describe(TypeDescription<LabelTextUpdater> type) {
    type.Base<Norvex::Components::UI::TextUpdater<Label>>();
}
void UserTextUpdater::Describe(TypeDescription<UserTextUpdater> type) { type.Base<LabelTextUpdater>(); }
void CoinsTextUpdater::Describe(TypeDescription<CoinsTextUpdater> type) { type.Base<UserTextUpdater>(); }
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
