#pragma once

#include "Game/Analytics/IPopUpDataSource.h"
#include "Game/OutOfMoves/CoinFlipService.h"
#include "Game/UI/BasePopup.h"

#include "Engine/Haptics/VibrationService.h"
#include "Engine/Services/Services.h"
#include "Hostside/Animation/TweenSequence.h"
#include "Hostside/Canvas/RectTransform.h"
#include "Hostside/Drawing/ParticleSystem.h"

namespace Hostside {
class Animator;
class Label;
class TrailRenderer;
}

namespace Tarrowby {

class MovesHudComponent;

struct CoinFlipPopupConfig : Norvex::PopupConfig {
    CoinFlipPopupConfig();
    static void Describe(TypeDescription<CoinFlipPopupConfig> type);

    CoinFlipService::CoinFlipOfferData CoinFlipOfferData;
    // Called when the popup has closed.
    Delegate<void(const CoinFlipService::CoinFlipOfferData &offer)> PopupComplete;
};

// Lets the player toss a coin. If it brings moves, it flies to their counter, otherwise it goes up in smoke.
//
// The coin's animator has the triggers "Flip_Heads", "Flip_Tails", "Scale" and "Zero".
class CoinFlipPopup final : public BasePopup<>, public IPopUpDataSource {
public:
    std::string GetPopupCd(std::string_view) const override { return std::string(CoinFlipService::EVENT_ID); }
    void Close() override;
    void OnHideComplete() override;

    // Called by the coin's clips: when it has landed, when the smoke is due, and when it has vanished.
    void OnFlipComplete();
    void ShowZeroPuff() { zeroPuffEffect->SetActive(true); }
    void OnZeroComplete() { Close(); }

    static void Describe(TypeDescription<CoinFlipPopup> type);

protected:
    void OnCreated() override;
    bool Setup() override;
    // Does nothing, because the popup can't be left without tossing the coin.
    void OnAndroidBackButton() override {}

private:
    const CoinFlipService::CoinFlipOfferData &Offer() const;
    void ResetCoin();
    void OnFlipButton();
    void FlyToMoves();
    void ThinTrail(float part);
    void OnArrived();
    MovesHudComponent *FindMovesHud() const;
    Vector3 FlightTarget() const;

    Ref<Transform> coin;
    Ref<Animator> coinAnimator;
    Ref<Label> headsLabel;
    Ref<Label> tailsLabel;
    Ref<Button> flipButton;
    // Objects that would be in the way of the flying coin.
    std::vector<Ref<SceneObject>> hiddenByFlip;
    Ref<SceneObject> trailEffect;
    Ref<TrailRenderer> trailRenderer;
    Ref<ParticleSystem> trailParticles;
    Ref<SceneObject> starBurstEffect;
    Ref<SceneObject> zeroPuffEffect;
    Ref<Norvex::VibrationDefinition> flipVibration;
    Ref<Norvex::VibrationDefinition> landVibration;

    // The area in which the coin flies, and the two positions where the flight can end if there is no counter of moves.
    Ref<RectTransform> coinEndArea;
    Ref<Transform> portraitEndPosition;
    Ref<Transform> landscapeEndPosition;
    float tweenDuration = 0.75f;
    float jumpPower = 180;
    EaseKind jumpType = EaseKind::OutQuad;
    AnimationCurve scaleCurve;

    Vector3 startPosition;
    Vector3 startScale;
    Quaternion startRotation;
    ParticleValue trailRate;
    TweenSequence flight;
    bool isFlipped = false;
};

// Forwards the calls of the coin's clips to the popup.
class CoinFlipCoin final : public Component {
public:
    static void Describe(TypeDescription<CoinFlipCoin> type);

private:
    void OnFlipComplete() { popup->OnFlipComplete(); }
    void ShowZeroPuff() { popup->ShowZeroPuff(); }
    void OnZeroComplete() { popup->OnZeroComplete(); }

    Ref<CoinFlipPopup> popup;
};

}
