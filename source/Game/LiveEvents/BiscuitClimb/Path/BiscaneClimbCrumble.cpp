/*
 * Replaces a stone's picture with loose pieces, drops them into the water, and puts them back for
 * the next use. A component has one set of pieces, which moves from stone to stone:
 * SetupBiscaneToCrumble hangs it under the stone and dresses it, then StartToCrumbleAt lets it
 * fall. When the last piece's tween ends, the set returns to its own parent by itself; StopCrumble
 * cuts the fall short and does the same at once. The resets go back to the state recorded in
 * OnCreated.
 */
#include "Game/LiveEvents/BiscuitClimb/Path/BiscaneClimbCrumble.h"

#include "Game/LiveEvents/BiscuitClimb/Path/BiscaneClimbTweens.h"
#include "Game/LiveEvents/BiscuitClimb/Screens/BiscaneClimbPopup.h"
#include "Game/Themes/EventThemeData.h"

#include "Foundation/Describe.h"
#include "Foundation/Random.h"
#include "Hostside/Animation/TweenSequence.h"

namespace Tarrowby {

// --- Size ---

void BiscaneCrumbleScaleAdjusment::ResetToDefault() {
    GetTransform()->SetLocalScale(Vector3::One);
    GetTransform()->SetLocalPosition(Vector3::Zero);
}

void BiscaneCrumbleScaleAdjusment::AdjustScale(const RectTransform &referenceRect) {
    // Position and scale are set anew, so nothing adds up from the last stone. A stone of 250 by
    // 150 gives a scale of 250 * 0.0042 = 1.05 by 150 * 0.0068 = 1.02.
    ResetToDefault();
    GetTransform()->SetLocalScale(
        {referenceRect.Width() * baseWidthScale, referenceRect.Height() * baseHeightScale, 1});
}

void BiscaneCrumbleScaleAdjusment::CurrentTierIsChampion(bool isChampion) {
    for (const Ref<Image> &part : ogParts)
        part->SetEnabled(!isChampion);
    for (const Ref<Image> &part : ccParts)
        part->SetEnabled(isChampion);
}

void BiscaneCrumbleScaleAdjusment::Describe(TypeDescription<BiscaneCrumbleScaleAdjusment> type) {
    using Self = BiscaneCrumbleScaleAdjusment;
    type.Base<Component>().Fields<&Self::ccParts, &Self::ogParts, &Self::baseWidthScale, &Self::baseHeightScale>();
}
DESCRIBED_TYPE(BiscaneCrumbleScaleAdjusment, "Tarrowby.BiscaneCrumbleScaleAdjusment")

// --- Breaking ---

static RectMask *MaskOf(const Ref<Transform> &piece) { return piece->GetComponent<RectMask>(); }
static void SwitchMask(const Ref<Transform> &piece, bool isOn) {
    if (RectMask *mask = MaskOf(piece))
        mask->SetEnabled(isOn);
}

void BiscaneClimbBiscaneCrumble::OnCreated() {
    ogTransform = biscaneAdjustment->GetTransform()->LocalPosition();
    // The recorded lists run parallel to the pieces and images, so the order of those must not
    // change later.
    for (const Ref<Transform> &piece : crumblePiecesToFallInOrder)
        crumblePiecesDefaultState.push_back(piece->LocalPosition());
    for (const Ref<Image> &image : allCrumbleImages)
        originalCrumbleSprites.emplace_back(image->Sprite());
}

void BiscaneClimbBiscaneCrumble::SetupBiscaneToCrumble(BiscaneClimbStepPlatform &biscaneToCrumble, int32_t tierIndex,
                                                       bool isChamp) {
    // Frees the pieces from an earlier stone first. The new parent has to come before AdjustScale,
    // because that sets a position and scale relative to the parent.
    ResetToDefaultState();
    vfxTransform->Host()->SetActive(false);
    if (RectTransform *parent = biscaneToCrumble.BiscaneCrumbleParent())
        biscaneAdjustment->GetTransform()->SetParent(parent, false);
    biscaneAdjustment->CurrentTierIsChampion(isChamp);
    biscaneAdjustment->AdjustScale(*biscaneToCrumble.GetMainRectTransform());
    biscaneToCrumble.ToggleImages(false);

    Tint(isChamp ? biscaneClimbSharedAssets->GetChampionColor() : biscaneClimbSharedAssets->GetTierColor(tierIndex));
    // An earlier theme may have left its sprites here.
    ResetSprites();
    if (isChamp)
        return;
    DressClimb(*this, [this](const BiscaneClimbThemeData &theme) {
        const auto &sprites = theme.seasonalBiscaneCrumbleSprites;
        if (sprites.empty())
            return;
        Tint(theme.poolTintColor);
        // Sprites are matched to images by index, so they are used only if their numbers agree:
        // with 5 sprites for 6 images, the original ones stay.
        for (size_t i = 0; sprites.size() == allCrumbleImages.size() && i < sprites.size(); ++i)
            allCrumbleImages[i]->SetSprite(sprites[i].Get());
    });
}

void BiscaneClimbBiscaneCrumble::StartToCrumbleAt() { StartRoutine(Crumble()); }

Routine BiscaneClimbBiscaneCrumble::Crumble() {
    if (crumbleParticles)
        crumbleParticles->Play();
    // A fall that was stopped halfway can leave a count behind, which would make Finish come too
    // early.
    completedCrumbleCount = 0;
    for (size_t i = 0; i < crumblePiecesToFallInOrder.size(); ++i) {
        crumblePiecesToFallInOrder[i]->Host()->SetActive(true);
        Fall(*crumblePiecesToFallInOrder[i]);
        const float pause = SharedRandom().NextFloat(0, nexCrumbleTime);
        co_await WaitForSeconds(pause);
    }
    // The root is still at the stone here. With the default times the last piece needs at least
    // 0.3 + 0.3 seconds, but the pause after it is at most 0.1, so Finish hasn't moved the root
    // back yet.
    const Vector3 stone = biscaneAdjustment->GetTransform()->Position();
    vfxTransform->SetPosition(Vector3{stone.x, fallPosition->Position().y, stone.z} + vfxPosOffset);
    vfxTransform->Host()->SetActive(true);
}

void BiscaneClimbBiscaneCrumble::Fall(Transform &piece) {
    Vector3 water = piece.Position();
    water.y = fallPosition->Position().y;
    TweenSequence fall;
    // The piece keeps its x and z and falls only in height. Its mask goes on when it reaches the
    // water, before the picture inside begins to sink.
    fall.LinkTo(piece.Host())
        .Append(TweenStep::Move(&piece, water, fallDuration).SetEase(fallEase))
        .AppendCallback([piece = Ref(&piece)] { SwitchMask(piece, true); })
        .Append(
            TweenStep::Punch(&piece, "position", yBounce, durationOfBuoyancy, vibratoOfBuoyancy, elasticityOfBuoyancy));
    // Tilting and sinking run alongside the bobbing, not after it. With the default times such a
    // piece is done after 0.3 + 1 = 1.3 seconds, and one without a picture after 0.6.
    if (piece.ChildCount() > 0) {
        Transform *picture = piece.Child(0);
        Vector3 sunk = picture->LocalPosition();
        sunk.y = sinkDistance;
        fall.Join(TweenStep::Rotate(picture, RandomClimbTilt(), rotationDuration))
            .Join(TweenStep::MoveLocal(picture, sunk, sinkDuration));
    }
    fall.OnComplete(Delegate(this, &BiscaneClimbBiscaneCrumble::OnPieceFallen));
}

void BiscaneClimbBiscaneCrumble::OnPieceFallen() {
    // Only the number of finished pieces matters, not their order: of 6 pieces, the sixth to
    // finish starts the clean-up.
    if (size_t(++completedCrumbleCount) == crumblePiecesToFallInOrder.size())
        StartRoutine(Finish());
}

Routine BiscaneClimbBiscaneCrumble::Finish() {
    // The reset kills the pieces' tweens, so it waits until the callback of the last one is over.
    co_await NextFrame();
    completedCrumbleCount = 0;
    // The bubbles stay on after this; the next setup or StopCrumble switches them off.
    ResetToDefaultState();
}

void BiscaneClimbBiscaneCrumble::StopCrumble() {
    // Routines end first; otherwise Crumble could drop another piece after the reset.
    StopAllRoutines();
    ResetSprites();
    ResetToDefaultState();
    vfxTransform->Host()->SetActive(false);
}

void BiscaneClimbBiscaneCrumble::ResetToDefaultState() {
    Transform *root = biscaneAdjustment->GetTransform();
    root->SetParent(biscaneCrumbleParent.Get(), false);
    root->SetLocalPosition(ogTransform);
    for (size_t i = 0; i < crumblePiecesDefaultState.size(); ++i) {
        const Ref<Transform> &piece = crumblePiecesToFallInOrder[i];
        // A running tween would move the piece away again, so it ends before the place is
        // restored.
        KillTweens(piece->Host());
        SwitchMask(piece, false);
        piece->SetLocalPosition(crumblePiecesDefaultState[i]);
        if (piece->ChildCount() == 0)
            continue;
        piece->Child(0)->SetLocalPosition(Vector3::Zero);
        piece->Child(0)->SetLocalRotation(Quaternion::Identity);
    }
}

void BiscaneClimbBiscaneCrumble::ResetSprites() {
    for (size_t i = 0; i < originalCrumbleSprites.size(); ++i)
        allCrumbleImages[i]->SetSprite(originalCrumbleSprites[i].Get());
}

void BiscaneClimbBiscaneCrumble::Tint(const Color &color) {
    for (const Ref<ParticleSystem> &particles : vfxParticles)
        particles->Main().color = particles->Main().otherColor = color;
}

void BiscaneClimbBiscaneCrumble::Describe(TypeDescription<BiscaneClimbBiscaneCrumble> type) {
    using Self = BiscaneClimbBiscaneCrumble;
    type.Base<Component>()
        .Fields<&Self::crumblePiecesToFallInOrder, &Self::fallPosition, &Self::crumbleParticles,
                &Self::biscaneAdjustment, &Self::biscaneCrumbleParent, &Self::allCrumbleImages,
                &Self::biscaneClimbSharedAssets, &Self::vfxPosOffset, &Self::vfxTransform, &Self::vfxParticles,
                &Self::fallDuration, &Self::fallEase, &Self::nexCrumbleTime, &Self::durationOfBuoyancy,
                &Self::vibratoOfBuoyancy, &Self::elasticityOfBuoyancy, &Self::yBounce, &Self::sinkDistance,
                &Self::sinkDuration, &Self::rotationDuration>();
}
DESCRIBED_TYPE(BiscaneClimbBiscaneCrumble, "Tarrowby.BiscaneClimbBiscaneCrumble")

}
