#pragma once

#include "Game/Levels/LevelDifficultySprites.h"
#include "Game/Map/Objects/IslandObject.h"

#include "Hostside/Canvas/PointerEvent.h"

namespace Hostside {
class AnimationClip;
class ClipPlayer;
class Label;
class SpriteRenderer;
}
namespace Norvex {
class AbstractTutorialComponent;
class SoundDefinition;
}

namespace Tarrowby {

class ILevelProgressionManager;
class IslandPlayerIconComponent;

// The marker of one level on an island; a tap on an open one asks to play. Its island calls Setup, then SetData, and
// SetDifficulty once the difficulty is known. After a win it runs CompleteLevel on that level's button and UnlockButton
// on the next.
//
// The fields that end in "ABTest" are those of a second look, which the configuration can choose.
class LevelButton : public IslandObject,
                    public IPointerClickHandler,
                    public IPointerDownHandler,
                    public IPointerUpHandler {
public:
    enum class LevelButtonState : int32_t { Locked, Played, Available };
    // One for each of the button's parts.
    using Sprites = std::vector<Ref<Sprite>>;

    struct LevelButtonSpriteMapping {
        LevelButton::LevelButtonState LevelButtonState = LevelButton::LevelButtonState::Locked;
        std::vector<LevelDifficultyMultiSpriteMapping> DefaultSpriteMappings;
        std::vector<LevelDifficultyMultiSpriteMapping> PressedSpriteMappings;
        static void Describe(TypeDescription<LevelButtonSpriteMapping> type);
    };

    bool Interactable = true;

    int32_t LevelNum() const { return levelNum; }
    int32_t NumberOfStars() const { return numStars; }
    LevelButtonState ButtonState() const { return buttonState; }
    // A MatchGame::LevelDifficulty.
    int32_t LevelDifficulty() const { return levelDifficulty; }
    // Where the airship stands.
    Transform *CenterAnchor() const { return centerAnchor.Get(); }
    Label *LevelText() const { return levelText.Get(); }
    Label *LevelTextABTest() const { return levelTextABTest.Get(); }
    static bool LevelButtonABTest();
    // The WorldType of the player's world. On the way to another world, the map still shows the old one.
    static int32_t CurrentWorldType();

    bool Setup(const Data &data) override;
    void Reset() override;
    void SetIslandObjectData(int32_t identifier, const Vector3 &position, const Vector3 &scale, float angle) override;

    void SetData(int32_t levelNumber, int32_t starCount, LevelButtonState state);
    virtual void SetLevelNumber(int32_t number);
    void SetStars(int32_t count);
    // With deferVfxActivation, an open button doesn't glow yet: the clip activateAnimation switches the glow on.
    void ChangeState(LevelButtonState state, bool deferVfxActivation);
    void SetDifficulty(int32_t difficulty);
    // Shows the first friend who has come to that level.
    void SetFriendPicture(int32_t levelNumber);

    void SetDifficultySprites();
    // Parts without a sprite are hidden.
    void SetButtonSprites(const Sprites &sprites);
    void SetGoldLevelPip() { WearGold(LevelButtonABTest()); }

    // These functions change parts that only the button's second look has (LevelButtonABTest).
    void SetFlagsActive(bool show);
    void ShowBaseCover(bool show) { Show(flagBaseCoverSceneObject, show); }
    void ShowPfxFlagVFX(bool show) { Show(pfxFlagSceneObject, show); }
    void EnableDifficultyIconAbTest(bool isOn);

    Routine CompleteLevel();
    Routine UnlockButton();

    void OnPointerClick(PointerEvent &event) override;
    void OnPointerDown(PointerEvent &event) override;
    void OnPointerUp(PointerEvent &event) override;

    static void Describe(TypeDescription<LevelButton> type);

protected:
    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;

private:
    using SpriteMappings = std::vector<LevelButtonSpriteMapping>;

    static ILevelProgressionManager &Progression();
    static void Play(const Ref<Norvex::SoundDefinition> &sound);
    bool HasGoldMedal() const;
    bool AcceptsTaps() const;

    void ShowLocked();
    void ShowGlow(bool isShown);
    void Breathe(bool breathes);
    void ShowLevelText(bool isShown);
    bool UsesVariantMappings() const { return LevelButtonABTest() && !levelButtonSpriteMappingsABTest.empty(); }
    bool IsOnShownPage() const;
    void ChooseSprites();
    void WearGold(bool wantsVariant);
    void ShowDifficultyIcon();

    void CelebrateGoldMedal();
    Routine PopStars(int32_t count);

    Ref<Transform> buttonRoot;
    Ref<Component> colliderComponent;
    Ref<Norvex::AbstractTutorialComponent> tutorialComponent;
    Ref<IslandPlayerIconComponent> playerIcon;
    // An IBattlePassPostLevelTween.
    Ref<Component> battlePassPostLevelTween;
    // Has an ILevelButtonPrizeShopTicket.
    Ref<SceneObject> prizeShopTicket;
    Ref<Transform> centerAnchor;

    Ref<ClipPlayer> animationComponent;
    Ref<AnimationClip> activateAnimation, activateAnimationABTest;
    Ref<AnimationClip> goldMedalAnimation, goldMedalAnimationABTest;
    Ref<SceneObject> availableVfxContainer, availableVfxContainerABTest;
    // Loops on the button of the newest level.
    Ref<ClipPlayer> breathingAnimation;
    Ref<Norvex::SoundDefinition> unlockSoundDefinition;
    Ref<Norvex::SoundDefinition> buttonSoundDefinition;

    // After a win, the stars appear starInterval seconds apart. Each has a sound, and a ClipPlayer with its clip.
    std::vector<Ref<SceneObject>> stars;
    std::vector<Ref<Norvex::SoundDefinition>> starSoundDefinitions;
    float starInterval = 0;

    // Covers levels that have not been won.
    Ref<SceneObject> fogContainer;
    Ref<Label> levelText, levelTextABTest;
    Ref<SpriteRenderer> difficultyIcon, difficultyIconABTest;
    std::vector<LevelDifficultySpriteMapping> difficultyIconMappings;

    std::vector<Ref<SpriteRenderer>> buttonParts, buttonPartsABTest;
    // Used unless the mappings have sprites for a locked button of this difficulty.
    Sprites lockedSprites, lockedSpritesABTest;
    Sprites goldMedalDefaultSprites, goldMedalDefaultSpritesABTest;
    Sprites goldMedalPressedSprites, goldMedalPressedSpritesABTest;
    SpriteMappings levelButtonSpriteMappings, levelButtonSpriteMappingsABTest;

    bool showFlags = false;
    Ref<SceneObject> flagMainSceneObject;
    Ref<SceneObject> flagPoleSceneObject;
    Ref<SceneObject> flagBaseCoverSceneObject;
    Ref<SceneObject> pfxFlagSceneObject;

    Sprites buttonDefaultSprites;
    Sprites buttonPressedSprites;
    int32_t levelDifficulty = 0;
    LevelButtonState buttonState = LevelButtonState::Locked;
    int32_t numStars = 0;
    int32_t levelNum = 0;
    bool isPressed = false;
};

}
