/*
 * Holds three parts of the prize shop's screen that work independently: a ticket count, the
 * tickets that fly in, and the shopkeeper's speech bubble. The flight is driven by a clip, which
 * calls TweenTicket for single tickets while a routine waits for the clip player to finish and
 * then reports completion. The bubble chooses its words at each Bind from the tutorial's state, a
 * text set earlier and the time left, and Say shows them.
 */
#include "Game/LiveEvents/VillageFair/PrizeShopParts.h"

#include "Game/LiveEvents/VillageFair/PrizeShopQuestModel.h"
#include "Game/Player/User.h"

#include "Engine/Assets/AssetService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Sound/SoundService.h"
#include "Engine/UI/Motion/Tweener.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Engine/UI/Text/TextWidgets.h"
#include "Foundation/Conversion.h"
#include "Foundation/Describe.h"
#include "Hostside/Animation/ClipPlayer.h"
#include "Hostside/Canvas/CanvasGroup.h"
#include "Hostside/Canvas/Image.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

using namespace Norvex;

// --- The ticket ---

TweenedValueModel &PrizeShopTicket::Counter() {
    // Created on first use, starting from 0, so a label that doesn't animate gets no counter. As
    // the target, it is the observable that BuildString turns into text.
    if (!ticketCounter) {
        ticketCounter = std::make_shared<TweenedValueModel>(0, animationDuration);
        SetTarget(ticketCounter.get());
    }
    return *ticketCounter;
}
std::string PrizeShopTicket::BuildString(Observable &observable) const {
    // The cast throws for any other kind of observable, so the target has to stay the one that
    // Counter sets.
    return ToText(dynamic_cast<TweenedValueModel &>(observable).GetUIValue());
}

void PrizeShopTicket::SetAmount(int32_t amount) {
    // An animated label passes the amount through the counter, because a later AddAmount adds to
    // the counter and not to the shown text.
    if (animates)
        Counter().SetUIValue(amount);
    else
        SetText(ToText(amount));
}
void PrizeShopTicket::AddAmount(int32_t amount) {
    if (animates)
        return Counter().AddUIValue(amount);
    Services::GetLogger<PrizeShopTicket>().Warn("Called AddAmount on an ticket that does not animate.  You probably "
                                                "either want to animate or to use SetAmount instead");
    // Without a counter the label's text is the only record of the amount. A shown 12 plus 3 gives
    // 15, while a text that isn't a number counts as 0 and gives 3.
    SetText(ToText(TryConvert<int32_t>(Value(textComponent->Text())).value_or(0) + amount));
}

void PrizeShopTicket::Describe(TypeDescription<PrizeShopTicket> type) {
    type.Base<LabelTextUpdater>().Fields<&PrizeShopTicket::animates, &PrizeShopTicket::animationDuration>();
}
DESCRIBED_TYPE(PrizeShopTicket, "Tarrowby.PrizeShopTicket")

// --- Tickets that fly ---

void PrizeShopTicketAnimation::PlayShowTicketAnimation() const {
    ticketAnimation->Play(showTicketAnimationClip->Name());
}

void PrizeShopTicketAnimation::PlayGetTicketAnimation(Action onComplete, float fadeTime) {
    // Ends the wait of an earlier call, whose onComplete is then not called.
    waitForAnimation.Stop();
    if (fadeTime > 0)
        ticketAnimation->CrossFade(getTicketAnimationClip->Name(), fadeTime);
    else
        ticketAnimation->Play(getTicketAnimationClip->Name());
    Services::Sound()->PlaySound(getTicketsSoundDefinition.Get(), 0.5f);
    waitForAnimation = StartRoutine(WaitForAnimation(std::move(onComplete)));
}
Routine PrizeShopTicketAnimation::WaitForAnimation(Action onComplete) {
    // Lets at least one frame pass before it first asks whether the clip still plays.
    do
        co_await NextFrame();
    while (ticketAnimation->IsPlaying());
    // Hidden before the callback runs, so onComplete finds the particles and stars already off.
    HideParticles();
    onComplete();
}

void PrizeShopTicketAnimation::TweenTicket(int32_t ticketIndex) {
    // An index outside the list throws, a negative one too, since it turns into a huge size_t. The
    // callbacks below keep this reference, so the list must not change while a ticket flies.
    const TicketComponents &ticket = ticketComponents.at(size_t(ticketIndex));
    const Vector3 origin = ticket.Tweener->GetTransform()->Position();
    const auto show = [&ticket](bool isShown) {
        ticket.Image->SetEnabled(isShown);
        if (ticket.ParticleSystemObject)
            ticket.ParticleSystemObject->SetActive(isShown);
    };
    // Puts the image back where the flight began and hides it, so the same ticket can fly again.
    const auto arrive = [&ticket, origin, show] {
        ticket.Image->GetTransform()->SetPosition(origin);
        show(false);
    };
    ticket.Tweener->Activate(*ticket.Image, origin, destinationTransform->Position(),
                             {.onStart = {this, [show] { show(true); }}, .onComplete = {this, arrive}});
}

void PrizeShopTicketAnimation::HideParticles() const {
    for (const TicketComponents &ticket : ticketComponents)
        if (ticket.ParticleSystemObject)
            ticket.ParticleSystemObject->SetActive(false);
    if (starsTransform)
        starsTransform->SetActive(false);
}
void PrizeShopTicketAnimation::Stop() {
    waitForAnimation.Stop();
    ticketAnimation->Stop();
    // Makes the whole group transparent, whatever pose the stopped clip left the tickets in.
    canvasGroup->SetAlpha(0);
    HideParticles();
}

void PrizeShopTicketAnimation::TicketComponents::Describe(TypeDescription<TicketComponents> type) {
    type.Field<&TicketComponents::Tweener>("Tweener")
        .Field<&TicketComponents::Image>("Image")
        .Field<&TicketComponents::ParticleSystemObject>("ParticleSystemObject");
}
// TweenTicket is described along with the fields because clips call it.
void PrizeShopTicketAnimation::Describe(TypeDescription<PrizeShopTicketAnimation> type) {
    using Self = PrizeShopTicketAnimation;
    type.Base<AbstractBindableComponent>()
        .Fields<&Self::ticketAnimation, &Self::canvasGroup, &Self::ticketComponents, &Self::starsTransform,
                &Self::destinationTransform, &Self::getTicketAnimationClip, &Self::showTicketAnimationClip,
                &Self::getTicketsSoundDefinition>()
        .Methods<&Self::TweenTicket>();
}
DESCRIBED_TYPE(PrizeShopTicketAnimation, "Tarrowby.PrizeShopTicketAnimation")

// --- The shopkeeper's words ---

void PrizeShopSpeechBubble::Bind() {
    // The order of the cases below is their priority: the introduction, then a text kept from
    // SetText, then the time left.
    const auto *const shop = PrizeShopQuestModel::Find();
    if (!shop)
        return Host()->SetActive(false);
    ITranslationService &texts = *Services::Translation();
    Tutorials &tutorials = ServiceRef<User>()->Tutorials();
    if (const std::string name(PRIZE_SHOP_TUTORIAL_NAME); !tutorials.HasCompleted(name)) {
        // At the player's first visit the shopkeeper introduces himself, before he gives any warning.
        tutorials.MarkCompleted(name);
        return Say(texts.Translate(introTextKey), false);
    }
    // Taking the flag also clears it, so a text from SetText is kept for one Bind only.
    if (std::exchange(reshowText, false))
        return Say(text->Text(), false);
    constexpr int64_t day = 86400;
    // From milliseconds to seconds, to compare with day. With 200000 seconds left, the first
    // warning speaks of 200000 / 86400 = 2 days. Under one day the last warning appears in red;
    // from exactly seven days on, the restock text appears if something is sold out, and otherwise
    // the empty text hides the bubble.
    const int64_t left = shop->TimeLeft() / 1000;
    if (left < day)
        Say(texts.Translate(lastWarningTextKey), true);
    else if (left < 7 * day)
        Say(texts.TranslatePlural(firstWarningTextKey, int32_t(left / day), left / day), false);
    else
        Say(shop->IsAnySoldOut() ? texts.Translate(restockTextKey) : "", false);
}

void PrizeShopSpeechBubble::Say(const std::string &words, bool isRed) {
    // An empty text hides the whole bubble, and a later one brings it back.
    Host()->SetActive(!words.empty());
    text->SetText(words);
    SetRed(isRed);
}
void PrizeShopSpeechBubble::SetText(const std::string &value, bool isRed) {
    // Returns before the flag is set, so an empty text is not kept for the next Bind.
    if (value.empty())
        return Host()->SetActive(false);
    reshowText = true;
    Say(value, isRed);
}

void PrizeShopSpeechBubble::SetRed(bool value) {
    // Saves loading the sprites again when the colour stays. As red starts out false, a first call
    // with false changes nothing, so the bubble must be set up in its brown look without the
    // exclamation point.
    if (red == value)
        return;
    red = value;
    exclamationPoint->SetActive(red);
    const auto wear = [this](const Ref<Image> &image, const WeakReference &look) {
        Services::Asset()->Load<Sprite>(look)->WithValue({this, [this, image, wasRed = red](const Ref<Sprite> &sprite) {
                                                              // A sprite may arrive after the colour has changed
                                                              // again. If red is followed by brown before the red
                                                              // sprite is loaded, wasRed is true but red is false,
                                                              // and the late sprite is dropped.
                                                              if (image && sprite && red == wasRed)
                                                                  image->SetSprite(sprite.Get());
                                                          }});
    };
    wear(bubble, red ? redBubbleRef : brownBubbleRef);
    wear(triangle, red ? redTriangleRef : brownTriangleRef);
}

void PrizeShopSpeechBubble::Describe(TypeDescription<PrizeShopSpeechBubble> type) {
    using Self = PrizeShopSpeechBubble;
    type.Base<AbstractBindableComponent>()
        .Fields<&Self::bubble, &Self::triangle, &Self::exclamationPoint, &Self::text, &Self::introTextKey,
                &Self::lastWarningTextKey, &Self::firstWarningTextKey, &Self::restockTextKey, &Self::redBubbleRef,
                &Self::redTriangleRef, &Self::brownBubbleRef, &Self::brownTriangleRef>();
}
DESCRIBED_TYPE(PrizeShopSpeechBubble, "Tarrowby.PrizeShopSpeechBubble")

}
