/*
 * Runs a level's button on the map: its number, stars, sprites, glow and friend picture, its
 * animations after a win or an unlock, and its taps. Most looks follow from three values, the
 * level number, the state and the difficulty; ChangeState and SetDifficulty redraw from them. Many
 * parts exist twice, and the layout configuration decides which design is used. Sprites chosen for
 * the state are kept as a default and a pressed set, which the pointer handlers swap. Reset
 * returns the button to Locked before it is used again.
 */
#include "Game/Map/Objects/LevelButton.h"

#include "Game/Accounts/ISocialHelper.h"
#include "Game/Events/MapEvents.h"
#include "Game/Flow/GameController.h"
#include "Game/LiveEvents/IslandPass/IBattlePassPostLevelTween.h"
#include "Game/LiveEvents/VillageFair/ILevelButtonPrizeShopTicket.h"
#include "Game/Map/Island/BaseLevelIsland.h"
#include "Game/Map/IslandCanvasLayoutConfig.h"
#include "Game/Map/Objects/IslandPlayerIconComponent.h"
#include "Game/Map/Worlds/IIslandManager.h"
#include "Game/Player/IGoldMedalProgression.h"
#include "Game/Player/ILevelProgression.h"
#include "Game/Player/Levels.h"
#include "Game/Player/User.h"
#include "Game/UI/Motion/ClipControls.h"

#include "Engine/Services/BlockadeService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Yielders.h"
#include "Engine/Sound/SoundService.h"
#include "Engine/UI/Tutorials/TutorialComponents.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Hostside/Animation/ClipPlayer.h"
#include "Hostside/Drawing/SpriteRenderer.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

using Norvex::ServiceRef;
using Norvex::Services;
using Norvex::Yielders;

bool LevelButton::LevelButtonABTest() { return LayoutConfig().levelButtonABTest; }

int32_t LevelButton::CurrentWorldType() { return Progression().Type(); }

// Looked up on each call instead of being kept, so the answer follows the user's current
// progression.
ILevelProgressionManager &LevelButton::Progression() {
    return *ServiceRef<User>()->GetComponent<ILevelProgressionManager>();
}

void LevelButton::Play(const Ref<Norvex::SoundDefinition> &sound) {
    if (sound)
        Services::Sound()->PlaySound(sound.Get());
}

bool LevelButton::HasGoldMedal() const {
    // A progression model that doesn't track gold medals fails the cast, and its levels count as
    // having none.
    auto *medals = dynamic_cast<IGoldMedalProgression *>(&Progression().CurrentModel());
    return medals && medals->GoldMedalData().HasGoldMedal(levelNum);
}

// --- Lifecycle ---

void LevelButton::OnCreated() {
    // A new button shows neither number nor glow until its data arrives.
    ShowLevelText(false);
    ShowGlow(false);
    if (LevelButtonABTest())
        SetFlagsActive(showFlags);
}

// Shows the glow again: OnDisabled has hidden it, for example when a page covered the whole map.
void LevelButton::OnEnabled() {
    if (buttonState == LevelButtonState::Available)
        ShowGlow(true);
}

void LevelButton::OnDisabled() {
    // Stopping a clip halfway can leave the root at an odd size, so the scale is put back below.
    if (animationComponent)
        animationComponent->Stop();
    if (buttonRoot)
        buttonRoot->SetLocalScale(Vector3::One);
    ShowGlow(false);
}

bool LevelButton::Setup(const Data &data) {
    // The record is stored even if the cast below fails; in that case the id and the transform
    // stay as they were.
    objData = data;
    const auto *button = dynamic_cast<const IslandLevelButtonData *>(data.get());
    if (!button)
        return false;
    id = button->LevelID;
    SetTransformData(button->TransformData);
    return true;
}

void LevelButton::Reset() {
    // The next level of this button must not show the current level's difficulty.
    levelDifficulty = 0;
    Enable(difficultyIcon.Get(), false);
    EnableDifficultyIconAbTest(false);
    // The Locked state draws its sprites without asking whether the level is on the shown page, so
    // this works for a button that is leaving the map.
    ChangeState(LevelButtonState::Locked, false);
    SetStars(0);
    if (playerIcon)
        playerIcon->SetVisible(false);
    IslandObject::Reset();
    if (LevelButtonABTest()) {
        SetFlagsActive(false);
        ShowBaseCover(false);
    }
}

void LevelButton::SetIslandObjectData(int32_t identifier, const Vector3 &position, const Vector3 &scale, float) {
    id = identifier;
    GetTransform()->SetLocalPosition(position);
    GetTransform()->SetLocalScale(scale);
    buttonRoot->SetEulerAngles({0, 0, rotation});
}

// --- Display ---

void LevelButton::SetData(int32_t levelNumber, int32_t starCount, LevelButtonState state) {
    // The number must come before the state, because ChangeState uses it to look up the gold
    // medal, the shown page and the shop ticket.
    SetLevelNumber(levelNumber);
    SetStars(starCount);
    ChangeState(state, false);
    SetFriendPicture(levelNumber);
}

void LevelButton::SetLevelNumber(int32_t number) {
    levelNum = number;
    // The second label is used only if the variant is on and the label exists; otherwise the
    // standard one stays in use.
    const bool usesVariant = LevelButtonABTest() && levelTextABTest;
    Enable(levelText.Get(), !usesVariant);
    if (Label *label = usesVariant ? levelTextABTest.Get() : levelText.Get()) {
        label->SetEnabled(true);
        label->SetText(ToText(number));
    }
    if (tutorialComponent)
        tutorialComponent->SetSubId(ToText(number));
}

void LevelButton::SetStars(int32_t count) {
    numStars = count;
    // With three stars and a count of 2, indexes 0 and 1 are shown and index 2 is hidden. A count
    // above the number of stars shows them all.
    for (int32_t i = 0; i < std::ssize(stars); ++i) {
        // A star that was hidden in the middle of its pop gets its full size back.
        stars[i]->GetTransform()->SetLocalScale(Vector3::One);
        stars[i]->SetActive(i < count);
    }
}

// With deferVfxActivation an Available button gets neither glow nor breathing yet; UnlockButton
// uses this while its opening clip plays.
void LevelButton::ChangeState(LevelButtonState state, bool deferVfxActivation) {
    buttonState = state;
    ShowLevelText(state != LevelButtonState::Locked);
    ShowGlow(state == LevelButtonState::Available && !deferVfxActivation);
    Show(fogContainer, state != LevelButtonState::Played);
    if (prizeShopTicket)
        prizeShopTicket->GetComponent<ILevelButtonPrizeShopTicket>()->Initialize(levelNum);
    // A locked button leaves here, so the flags and the difficulty icon aren't touched.
    if (state == LevelButtonState::Locked)
        return ShowLocked();

    if (LevelButtonABTest() && showFlags)
        SetFlagsActive(true);
    SetDifficultySprites();
    // This has to follow SetDifficultySprites, which may just have switched the variant icon on.
    if (LevelButtonABTest() && state == LevelButtonState::Played)
        EnableDifficultyIconAbTest(false);
}

void LevelButton::ShowLocked() {
    // The plain locked sprites go on first as a fallback. ChooseSprites then replaces them if a
    // mapping for the Locked state offers sprites for this difficulty.
    SetButtonSprites(LevelButtonABTest() && !lockedSpritesABTest.empty() ? lockedSpritesABTest : lockedSprites);
    ChooseSprites();
}

void LevelButton::ShowGlow(bool isShown) {
    // Both designs are hidden before one is shown, so the two glows can't be visible together.
    Show(availableVfxContainer, false);
    Show(availableVfxContainerABTest, false);
    if (isShown)
        Show(LevelButtonABTest() ? availableVfxContainerABTest : availableVfxContainer, true);
    Breathe(isShown);
}

void LevelButton::Breathe(bool breathes) {
    if (!breathingAnimation)
        return;
    // Stopping may leave the button in mid-breath, so it returns to full size before the clip
    // starts again or stays off.
    breathingAnimation->Stop();
    breathingAnimation->GetTransform()->SetLocalScale(Vector3::One);
    if (breathes)
        breathingAnimation->Play();
}

void LevelButton::ShowLevelText(bool isShown) {
    const bool usesVariant = LevelButtonABTest() && levelTextABTest;
    if (levelText)
        levelText->Host()->SetActive(isShown && !usesVariant);
    if (levelTextABTest)
        levelTextABTest->Host()->SetActive(isShown && usesVariant);
}

void LevelButton::SetFriendPicture(int32_t levelNumber) {
    if (!playerIcon)
        return;
    // Hiding the icon first means that each early return, and a search without a match, leaves no
    // friend from an earlier level.
    playerIcon->SetVisible(false);
    const ServiceRef<ISocialHelper> social;
    // In the world of the walk event, the rivals stand where the friend's picture would be.
    const bool isWalk =
        CurrentWorldType() == WorldType::BISCANE_WALK && CurrentWorld::Type() == WorldType::BISCANE_WALK;
    if (!social || isWalk)
        return;
    // The first friend in the list who is at this level gets the place; others at the same level
    // aren't shown.
    for (const auto &player : social->GetVisibleFriends())
        if (player->Level == levelNumber)
            return playerIcon->SetupWithPlayerId(player->Id);
}

void LevelButton::SetFlagsActive(bool show) {
    // The flag and its pole are switched as a pair: if either is missing, neither changes.
    if (!flagMainSceneObject || !flagPoleSceneObject)
        return;
    flagMainSceneObject->SetActive(show);
    flagPoleSceneObject->SetActive(show);
}

// --- Sprites ---

void LevelButton::SetDifficulty(int32_t difficulty) {
    // The value is kept even if the button isn't on the shown page, so a later ChangeState can
    // draw it.
    levelDifficulty = difficulty;
    SetDifficultySprites();
}

void LevelButton::SetDifficultySprites() {
    if (!IsOnShownPage())
        return;
    ChooseSprites();
    // ShowDifficultyIcon returns early for a difficulty without a mapping, so the icon of the
    // previous difficulty must be hidden here.
    Enable((UsesVariantMappings() ? difficultyIconABTest : difficultyIcon).Get(), false);
    ShowDifficultyIcon();
}

bool LevelButton::IsOnShownPage() const {
    const auto *island = dynamic_cast<const BaseLevelIsland *>(CurrentWorld::Get());
    if (!island)
        return false;
    const std::vector<int32_t> &levels = island->LevelNumbers();
    // In the RAINBOW_RUN world any level number passes, but the current world must still be a
    // BaseLevelIsland.
    return CurrentWorldType() == WorldType::RAINBOW_RUN || std::ranges::find(levels, levelNum) != levels.end();
}

// Goes through all mappings without stopping at a match, so if several fit the state, the last one
// decides. A mapping without an entry for the difficulty gives empty sets, which SetButtonSprites
// ignores, leaving the drawn sprites in place.
void LevelButton::ChooseSprites() {
    const auto spritesIn = [this](const std::vector<LevelDifficultyMultiSpriteMapping> &mappings) {
        const auto *found = FindForDifficulty(mappings, levelDifficulty);
        return found ? found->Sprites : Sprites();
    };
    for (const auto &mapping : UsesVariantMappings() ? levelButtonSpriteMappingsABTest : levelButtonSpriteMappings) {
        if (mapping.LevelButtonState != buttonState)
            continue;
        // A gold medal overrides the difficulty sprites. Locked is tested first, so a locked
        // button doesn't look up the progression.
        if (buttonState != LevelButtonState::Locked && HasGoldMedal()) {
            WearGold(UsesVariantMappings());
            continue;
        }
        buttonDefaultSprites = spritesIn(mapping.DefaultSpriteMappings);
        buttonPressedSprites = spritesIn(mapping.PressedSpriteMappings);
        SetButtonSprites(buttonDefaultSprites);
    }
}

void LevelButton::WearGold(bool wantsVariant) {
    // Both variant sets must be filled; with just one, a press would switch between two designs.
    const bool isVariant =
        wantsVariant && !goldMedalDefaultSpritesABTest.empty() && !goldMedalPressedSpritesABTest.empty();
    buttonDefaultSprites = isVariant ? goldMedalDefaultSpritesABTest : goldMedalDefaultSprites;
    buttonPressedSprites = isVariant ? goldMedalPressedSpritesABTest : goldMedalPressedSprites;
    SetButtonSprites(buttonDefaultSprites);
}

void LevelButton::ShowDifficultyIcon() {
    // Both designs share these mappings; only the renderer that receives the sprite differs.
    const auto *mapping = FindForDifficulty(difficultyIconMappings, levelDifficulty);
    if (!mapping)
        return;
    Enable(difficultyIcon.Get(), false);
    EnableDifficultyIconAbTest(false);
    if (SpriteRenderer *icon = (LevelButtonABTest() ? difficultyIconABTest : difficultyIcon).Get()) {
        icon->SetEnabled(true);
        icon->SetSprite(mapping->Sprite.Get());
    }
}

void LevelButton::EnableDifficultyIconAbTest(bool isOn) { Enable(difficultyIconABTest.Get(), isOn); }

// Sprites match parts by index. With three parts and two sprites, the third part is switched off;
// an empty list changes nothing, so the button can't be blanked by a missing set.
void LevelButton::SetButtonSprites(const Sprites &sprites) {
    const bool isVariant = LevelButtonABTest();
    const auto &parts = isVariant ? buttonPartsABTest : buttonParts;
    for (size_t i = 0; i < parts.size() && !sprites.empty(); ++i) {
        if (!parts[i]) {
            Services::GetLogger<LevelButton>().Warn(
                "Button part at index {0} is null. Please check the {1} array in the inspector.", int32_t(i),
                isVariant ? "buttonPartsABTest" : "buttonParts");
            // One unassigned part is logged and skipped, and the remaining parts still get their
            // sprites.
            continue;
        }
        Sprite *sprite = i < sprites.size() ? sprites[i].Get() : nullptr;
        parts[i]->SetEnabled(sprite != nullptr);
        if (sprite)
            parts[i]->SetSprite(sprite);
    }
}

// --- After a win ---

Routine LevelButton::CompleteLevel() {
    // The medal clip is started but not awaited, so it runs alongside the stars.
    if (HasGoldMedal())
        CelebrateGoldMedal();
    ChangeState(LevelButtonState::Played, false);
    co_await PopStars(Progression().Levels()[levelNum].Stars());

    // TryPlay receives both routines by reference, and each is awaited only if it has been set.
    // The portrait one is awaited to its end before the landscape one.
    Routine portrait, landscape;
    auto *seasonPass =
        battlePassPostLevelTween ? battlePassPostLevelTween->GetComponent<IBattlePassPostLevelTween>() : nullptr;
    if (seasonPass && seasonPass->TryPlay(*GetTransform(), portrait, landscape)) {
        if (portrait)
            co_await portrait;
        if (landscape)
            co_await landscape;
    }
    co_await Yielders::YieldNull();
}

void LevelButton::CelebrateGoldMedal() {
    if (LevelButtonABTest()) {
        SetFlagsActive(true);
        ShowPfxFlagVFX(true);
    }
    const Ref<AnimationClip> &clip = LevelButtonABTest() ? goldMedalAnimationABTest : goldMedalAnimation;
    if (animationComponent && clip)
        animationComponent->Play(clip->Name());
}

Routine LevelButton::PopStars(int32_t count) {
    SetStars(0);
    // SetStars has just cleared the count. The full number is stored at once, so it is right even
    // while the stars are still popping or if the routine is cut short.
    numStars = count;
    for (int32_t i = 0; i < count && i < std::ssize(stars); ++i) {
        stars[i]->SetActive(true);
        if (auto *pop = stars[i]->GetComponent<ClipPlayer>())
            pop->Play();
        // There may be fewer sounds than stars; the extra stars pop silently.
        if (i < std::ssize(starSoundDefinitions))
            Play(starSoundDefinitions[i]);
        // The wait also follows the last star: three stars at 0.2 seconds take 0.6 seconds. With
        // an interval of 0 they all appear in the same step.
        if (starInterval > 0)
            co_await Yielders::WaitForSeconds(starInterval);
    }
}

Routine LevelButton::UnlockButton() {
    ChangeState(LevelButtonState::Available, true);
    if (animationComponent && activateAnimation) {
        Play(unlockSoundDefinition);
        if (const Ref<AnimationClip> clip = LevelButtonABTest() ? activateAnimationABTest : activateAnimation) {
            animationComponent->Play(clip->Name());
            const WaitForAnimationToFinish opening(*animationComponent, *clip);
            co_await opening;
        }
    }
    // ChangeState was told to defer the effects, so breathing starts here, once any opening clip
    // has finished.
    Breathe(true);
    co_await Yielders::YieldNull();
}

// --- Taps ---

// A won level that can't be played again doesn't react.
bool LevelButton::AcceptsTaps() const {
    // Blocked input or a button that isn't interactable refuses a tap in every state. Replaying a
    // Played level also needs the default world and the replay setting, so with that setting off
    // only Available buttons react.
    if (Services::Blockade()->IsBlocked(Norvex::BlockadeType::Input) || !Interactable)
        return false;
    return buttonState == LevelButtonState::Available ||
           (buttonState == LevelButtonState::Played && CurrentWorldType() == WorldType::DEFAULT &&
            LayoutConfig().IslandLevelsReplayEnabled);
}

void LevelButton::OnPointerDown(PointerEvent &) {
    // Remembers whether this press was accepted, so that OnPointerUp restores only a button that
    // was drawn as pressed.
    isPressed = AcceptsTaps();
    if (isPressed)
        SetButtonSprites(buttonPressedSprites);
}

// Releases the button, even if input has been blocked since it was pressed.
void LevelButton::OnPointerUp(PointerEvent &) {
    // The exchange clears the press, so a second release does nothing. A button locked in the
    // meantime, for example by Reset, keeps its locked sprites instead of getting the default set.
    if (std::exchange(isPressed, false) && buttonState != LevelButtonState::Locked)
        SetButtonSprites(buttonDefaultSprites);
}

void LevelButton::OnPointerClick(PointerEvent &) {
    // Tested again, since input may have been blocked or the state changed after the press.
    if (!AcceptsTaps())
        return;
    Play(buttonSoundDefinition);
    LevelButtonClicked clicked;
    clicked.levelId = levelNum;
    ServiceRef<GameController>()->PlayLevel(levelNum);
    // Sent after PlayLevel has been called, so listeners hear of the tap once the level has been
    // requested.
    Services::Event()->Dispatch(clicked);
}

// --- Descriptions ---

void LevelButton::LevelButtonSpriteMapping::Describe(TypeDescription<LevelButtonSpriteMapping> type) {
    using Self = LevelButtonSpriteMapping;
    type.Fields<&Self::LevelButtonState, &Self::DefaultSpriteMappings, &Self::PressedSpriteMappings>();
}

void LevelButton::Describe(TypeDescription<LevelButton> type) {
    using Self = LevelButton;
    // Lists the parts and settings that a template supplies. Values that change at run time, such
    // as the level number, the state and the current sprite sets, are left out.
    type.Base<IslandObject>()
        .Fields<&Self::buttonRoot, &Self::colliderComponent, &Self::tutorialComponent, &Self::playerIcon,
                &Self::prizeShopTicket, &Self::battlePassPostLevelTween, &Self::centerAnchor, &Self::animationComponent,
                &Self::activateAnimation, &Self::activateAnimationABTest, &Self::goldMedalAnimation,
                &Self::goldMedalAnimationABTest, &Self::availableVfxContainer, &Self::availableVfxContainerABTest,
                &Self::breathingAnimation, &Self::unlockSoundDefinition, &Self::buttonSoundDefinition, &Self::stars,
                &Self::starSoundDefinitions, &Self::starInterval, &Self::fogContainer, &Self::levelText,
                &Self::levelTextABTest, &Self::difficultyIcon, &Self::difficultyIconABTest,
                &Self::difficultyIconMappings, &Self::buttonParts, &Self::buttonPartsABTest, &Self::lockedSprites,
                &Self::lockedSpritesABTest, &Self::goldMedalDefaultSprites, &Self::goldMedalDefaultSpritesABTest,
                &Self::goldMedalPressedSprites, &Self::goldMedalPressedSpritesABTest, &Self::levelButtonSpriteMappings,
                &Self::levelButtonSpriteMappingsABTest, &Self::showFlags, &Self::flagMainSceneObject,
                &Self::flagPoleSceneObject, &Self::flagBaseCoverSceneObject, &Self::pfxFlagSceneObject>();
}
DESCRIBED_TYPE(LevelButton, "Tarrowby.LevelButton")
DESCRIBED_ENUM(LevelButton::LevelButtonState, "Tarrowby.LevelButton.LevelButtonState",
               {"Locked", LevelButton::LevelButtonState::Locked}, {"Played", LevelButton::LevelButtonState::Played},
               {"Available", LevelButton::LevelButtonState::Available})

}
