/*
 * Shows a coin whose result is already settled in its config, lets the player toss it and plays
 * out that result. Setup fills the labels and puts the coin back at its start, and OnFlipButton
 * starts the clip for the side in the offer. The coin's clip then calls OnFlipComplete through
 * CoinFlipCoin: with an award the coin flies to the counter of moves and OnArrived closes the
 * popup, without one the "Zero" clip leads to OnZeroComplete, which closes it too. Once hidden,
 * the popup hands the offer to PopupComplete.
 */
#include "Game/OutOfMoves/CoinFlipPopup.h"

#include "Game/Hud/MovesHudComponent.h"
#include "Game/UI/CanvasViewType.h"
#include "Game/UI/RegisteredUIComponent.h"

#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/UI/Screens/IUserInterfaceService.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Hostside/Animation/Animator.h"
#include "Hostside/Canvas/Selectable.h"
#include "Hostside/Drawing/LineRenderer.h"
#include "Hostside/Drawing/ParticleSystem.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

using namespace Norvex;

// EVENT_ID is also what GetPopupCd returns and what the service puts in its task events, so all
// three report under one name.
CoinFlipPopupConfig::CoinFlipPopupConfig() {
    type = CanvasViewType::COIN_FLIP_POPUP;
    useOverlay = false;
    AnalyticsName = CoinFlipService::EVENT_ID;
}

// Remembers the coin's pose and the trail's rate before a toss changes them. ResetCoin and
// ThinTrail work from these values.
void CoinFlipPopup::OnCreated() {
    BasePopup::OnCreated();
    startPosition = coin->LocalPosition();
    startScale = coin->LocalScale();
    startRotation = coin->LocalRotation();
    trailRate = trailParticles->Main().rate;
}

// The cast to a reference throws if the config has another type, so this may be used only after
// Setup has accepted the config.
const CoinFlipService::CoinFlipOfferData &CoinFlipPopup::Offer() const {
    return dynamic_cast<const CoinFlipPopupConfig &>(*AbstractPopup::Config()).CoinFlipOfferData;
}

bool CoinFlipPopup::Setup() {
    // The cast to a pointer gives null for a missing config as well as for one of another type, so
    // one test covers both.
    if (!dynamic_cast<const CoinFlipPopupConfig *>(AbstractPopup::Config().get())) {
        Services::GetLogger<CoinFlipPopup>().Error("CoinFlipPopup Setup received invalid popup config.");
        return false;
    }
    headsLabel->SetText(Format("+{0}", Offer().CoinDefinition.HeadsMoves));
    tailsLabel->SetText(Format("+{0}", Offer().CoinDefinition.TailsMoves));
    isFlipped = false;
    flipButton->Host()->SetActive(true);
    for (const Ref<SceneObject> &words : hiddenByFlip)
        words->SetActive(true);
    ResetCoin();
    return true;
}

void CoinFlipPopup::ResetCoin() {
    // The flight must end first, or it could go on moving and shrinking the coin after its pose
    // has been restored.
    flight.Kill();
    trailEffect->SetActive(false);
    trailRenderer->SetEmitting(true);
    trailRenderer->Clear();
    // A finished flight leaves the rate at 0, see ThinTrail. Without this line the next flight
    // would have no particles in its trail.
    trailParticles->Main().rate = trailRate;
    starBurstEffect->SetActive(true);
    zeroPuffEffect->SetActive(false);
    coin->SetLocalPosition(startPosition);
    coin->SetLocalScale(startScale);
    coin->SetLocalRotation(startRotation);
}

// --- Tossing the coin ---

void CoinFlipPopup::OnFlipButton() {
    // The exchange returns the old value, so the first press goes on and a second one before the
    // next Setup stops here.
    if (std::exchange(isFlipped, true))
        return;
    flipButton->Host()->SetActive(false);
    for (const Ref<SceneObject> &words : hiddenByFlip)
        words->SetActive(false);
    if (flipVibration)
        flipVibration->Vibrate();
    // The clip only shows the side that the service has drawn; nothing is decided by chance here.
    coinAnimator->SetTrigger(Offer().LandedHeads ? "Flip_Heads" : "Flip_Tails");
}

void CoinFlipPopup::OnFlipComplete() {
    if (landVibration)
        landVibration->Vibrate();
    // An award of 3 moves, for example, triggers "Scale" and starts the flight. An award of 0
    // triggers "Zero", and closing is then left to that clip's call of OnZeroComplete.
    coinAnimator->SetTrigger(Offer().HasAward() ? "Scale" : "Zero");
    starBurstEffect->SetActive(false);
    if (Offer().HasAward())
        FlyToMoves();
}

void CoinFlipPopup::FlyToMoves() {
    static constexpr float thinsFrom = 0.68f;
    const Vector3 target = FlightTarget();
    trailEffect->SetActive(true);
    flight = TweenSequence();
    // Move, jump and shrinking run together for tweenDuration. With 0.75 s the trail stops
    // emitting at 0.75 * 0.68 = 0.51 s, and its particles thin out over the remaining 0.75 * 0.32
    // = 0.24 s, so both end as the coin arrives.
    flight.Append(TweenStep::MoveLocal(coin.Get(), target, tweenDuration).SetEase(EaseKind::InOutCirc))
        .Join(TweenStep::JumpLocal(coin.Get(), target, jumpPower, 1, tweenDuration).SetEase(jumpType))
        .Join(TweenStep::Scale(coin.Get(), Vector3::Zero, tweenDuration).SetEase(scaleCurve))
        .InsertCallback(tweenDuration * thinsFrom, {this, [this] { trailRenderer->SetEmitting(false); }})
        .Insert(tweenDuration * thinsFrom,
                TweenStep::Number(1, 0, tweenDuration * (1 - thinsFrom), Delegate(this, &CoinFlipPopup::ThinTrail)))
        .LinkTo(Host())
        .OnComplete(Delegate(this, &CoinFlipPopup::OnArrived));
}

// The part runs from 1 down to 0. It scales the remembered rate, not the current one, so the steps
// don't multiply: at 0.5 a range of 10 to 20 becomes 5 to 10.
void CoinFlipPopup::ThinTrail(float part) {
    trailParticles->Main().rate = ParticleValue(trailRate.min * part, trailRate.max * part);
}

void CoinFlipPopup::OnArrived() { Close(); }

// The result is in the local space of coinEndArea, but FlyToMoves uses it as the coin's local
// position, so the coin's parent must share that space. A square screen counts as landscape.
Vector3 CoinFlipPopup::FlightTarget() const {
    if (const MovesHudComponent *hud = FindMovesHud())
        return coinEndArea->InverseTransformPoint(hud->MovesTextRectTransform()->Position());
    const bool isPortrait = Screen::Height() > Screen::Width();
    return coinEndArea->InverseTransformPoint((isPortrait ? portraitEndPosition : landscapeEndPosition)->Position());
}

// Returns null, after logging, if the counter isn't registered or lacks its component.
// FlightTarget then falls back to a fixed position, and Close leaves out the burst.
MovesHudComponent *CoinFlipPopup::FindMovesHud() const {
    TypedLogger &log = Services::GetLogger<CoinFlipPopup>();
    const Component *found =
        ServiceRef<IUserInterfaceService>()->ComponentRegistry().Get(UIComponentRegistryKey::MovesHud);
    if (!found) {
        log.Warn("CoinFlipPopup could not get movesHudComponent from ComponentRegistry");
        return nullptr;
    }
    MovesHudComponent *hud = found->GetComponent<MovesHudComponent>();
    if (!hud)
        log.Error("The counter of the moves is registered without its MovesHudComponent");
    return hud;
}

void CoinFlipPopup::Close() {
    // The counter's burst plays only for a popup that is open and not yet hiding, so another call
    // of Close during the hiding doesn't repeat it.
    if (const MovesHudComponent *hud = IsOpen() && !Hiding() && Offer().HasAward() ? FindMovesHud() : nullptr;
        hud && hud->CoinFlipMovesHudFeature())
        hud->CoinFlipMovesHudFeature()->PlayHitAndBurstAnimations();
    BasePopup::Close();
}

void CoinFlipPopup::OnHideComplete() {
    // Holding the config here keeps it alive through the base call, whatever that does with the
    // popup's own reference.
    const auto config = std::dynamic_pointer_cast<CoinFlipPopupConfig>(AbstractPopup::Config());
    BasePopup::OnHideComplete();
    // The delegate is emptied before it is called, so the callback can't be reached a second time
    // through the same config.
    if (config)
        std::exchange(config->PopupComplete, {})(config->CoinFlipOfferData);
}

void CoinFlipPopupConfig::Describe(TypeDescription<CoinFlipPopupConfig> type) { type.Base<PopupConfig>(); }
void CoinFlipPopup::Describe(TypeDescription<CoinFlipPopup> type) {
    using Self = CoinFlipPopup;
    type.Base<BasePopup>()
        .Fields<&Self::coin, &Self::coinAnimator, &Self::headsLabel, &Self::tailsLabel, &Self::flipButton,
                &Self::hiddenByFlip, &Self::trailEffect, &Self::trailRenderer, &Self::trailParticles,
                &Self::starBurstEffect, &Self::zeroPuffEffect, &Self::flipVibration, &Self::landVibration,
                &Self::coinEndArea, &Self::portraitEndPosition, &Self::landscapeEndPosition, &Self::tweenDuration,
                &Self::jumpPower, &Self::jumpType, &Self::scaleCurve>()
        .Method<&Self::OnFlipButton>("OnFlipButton");
}
void CoinFlipCoin::Describe(TypeDescription<CoinFlipCoin> type) {
    type.Base<Component>()
        .Fields<&CoinFlipCoin::popup>()
        .Method<&CoinFlipCoin::OnFlipComplete>("OnFlipComplete")
        .Method<&CoinFlipCoin::ShowZeroPuff>("ShowZeroPuff")
        .Method<&CoinFlipCoin::OnZeroComplete>("OnZeroComplete");
}
DESCRIBED_TYPE(CoinFlipPopupConfig, "Tarrowby.CoinFlipPopupConfig")
DESCRIBED_TYPE(CoinFlipPopup, "Tarrowby.CoinFlipPopup")
DESCRIBED_TYPE(CoinFlipCoin, "Tarrowby.CoinFlipCoin")

}
