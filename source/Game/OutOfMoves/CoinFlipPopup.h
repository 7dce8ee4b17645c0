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
    // When it has gone.
    Delegate<void(const CoinFlipService::CoinFlipOfferData &offer)> PopupComplete;
};

// The player tosses the coin. Moves fly on to their counter; a coin without any goes up in smoke.
//
// The coin's animator has the triggers "Flip_Heads", "Flip_Tails", "Scale" and "Zero".
class CoinFlipPopup final : public BasePopup<>, public IPopUpDataSource {
public:
    std::string GetPopupCd(std::string_view) const override { return std::string(CoinFlipService::EVENT_ID); }
    void Close() override;
    void OnHideComplete() override;

    // From the clips of the coin: it lies there, or it is to vanish, and has vanished.
    void OnFlipComplete();
    void ShowZeroPuff() { zeroPuffEffect->SetActive(true); }
    void OnZeroComplete() { Close(); }

    static void Describe(TypeDescription<CoinFlipPopup> type);

protected:
    void OnCreated() override;
    bool Setup() override;
    // The coin has to be tossed.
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
    // What would stand in the coin's way.
    std::vector<Ref<SceneObject>> hiddenByFlip;
    // What the coin draws behind it.
    Ref<SceneObject> trailEffect;
    Ref<TrailRenderer> trailRenderer;
    Ref<ParticleSystem> trailParticles;
    Ref<SceneObject> starBurstEffect;
    Ref<SceneObject> zeroPuffEffect;
    Ref<Norvex::VibrationDefinition> flipVibration;
    Ref<Norvex::VibrationDefinition> landVibration;

    // The room that the coin lies and flies in. Without a counter it flies to one of the two places.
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

// Beside the coin's animator: hands on the calls of its clips.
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
