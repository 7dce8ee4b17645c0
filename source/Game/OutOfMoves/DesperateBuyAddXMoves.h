#pragma once

#include "Game/Boosters/DesperateBuyUIGamePiece.h"

#include "Engine/Sound/SoundDefinition.h"
#include "Engine/UI/Motion/MotionController.h"
#include "Hostside/Animation/TweenSequence.h"
#include "Hostside/Canvas/CanvasGroup.h"

namespace Hostside {
class ParticleSystem;
}

namespace Tarrowby {

// Shows over the whole screen that more moves than usual are on offer: an icon (the "piece") appears, its number counts
// up, and it flies to its place in the offer. The motionController has one motion group each for arrival, flight and
// landing.
class DesperateBuyAddXMoves final : public Component {
public:
    static constexpr int32_t STANDARD_MOVES = 5;

    // Starts the animation, or restarts it. Calls setFinalValueCallback when the flying icon reaches the target.
    void ShowPlusXMoves(Transform &target, int32_t moves, bool isPortrait, Action setFinalValueCallback,
                        Action onComplete);

    // For the motionController's events to call.
    void FadeOutGamePiece() { Fade(pieceFade, *AddMovesCanvasgroup, 0, FadeOutDuration); }
    void PlayFlySound() const;
    void PlayLandSound() const;
    void resetScale() const { AddMovesGamesPieceParent->SetLocalScale(Vector3::One); }

    static void Describe(TypeDescription<DesperateBuyAddXMoves> type);

protected:
    void OnDisabled() override;

private:
    enum Motion : int32_t { Arrival, Flight, Landing };

    Routine Play(Action setFinalValueCallback, Action onComplete);
    void CountUpMoves() const;
    float DurationOf(Motion motion) const;
    void Fade(TweenSequence &fade, CanvasGroup &group, float alpha, float seconds) const;

    Ref<CanvasGroup> OverlayCanvasgroup;
    Ref<CanvasGroup> AddMovesCanvasgroup;
    Ref<Transform> AddMovesGamesPieceParent;
    Ref<DesperateBuyUIGamePiece> AddMovesGamePiece;
    Ref<Norvex::MotionController> motionController;
    Ref<Norvex::MotionModifier> PortraitTransitionModifer;
    Ref<Norvex::MotionModifier> LandscapeTransitionModifier;
    // Where the piece begins, and where it flies to.
    Ref<Transform> FadeInTarget;
    Ref<Transform> TranstionTarget;
    Ref<Norvex::SoundDefinition> pieceFlySoundDefinition;
    Ref<Norvex::SoundDefinition> pieceLandSoundDefinition;
    // Played by the motionController, not by this class.
    Ref<ParticleSystem> fadeInStartPfx;
    Ref<ParticleSystem> transitionStartPfx;
    // The pauses, in seconds, before the piece fades in and before it flies off.
    float fadeNumbersDelay = 0;
    float starTransitionDelay = 0;
    float OverlayFadeDuration = 0;
    float FadeInDuration = 0;
    float FadeOutDuration = 0;

    Ref<Transform> aim;
    int32_t finalMoves = 0;
    Routine animRoutine;
    TweenSequence overlayFade;
    TweenSequence pieceFade;
};

}
