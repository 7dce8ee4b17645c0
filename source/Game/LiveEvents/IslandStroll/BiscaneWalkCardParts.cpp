/*
 * Fills the parts of the pre-level card that belong to the walk: the island's picture and a row of
 * up to five level buttons with an animated bar. When the card is bound, the updater reads the
 * player's current level, gives the buttons their states and passes the level to the animator. The
 * buttons only carry out the state they are told. Updater and buttons read the same configuration
 * switch at their creation, so that they agree on the design.
 */
#include "Game/LiveEvents/IslandStroll/BiscaneWalkQuestModel.h"
#include "Game/Map/Island/BaseIsland.h"
#include "Game/Player/ILevelProgression.h"
#include "Game/Player/User.h"

#include "Engine/LiveEvents/IQuestModelManager.h"
#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/UI/Binding/ComponentBinder.h"
#include "Foundation/Describe.h"
#include "Hostside/Animation/Animator.h"
#include "Hostside/Canvas/Image.h"

// What the pre-level card shows only before levels of the walk.
namespace Tarrowby {

using namespace Norvex;

// Shows the picture of the walk's island.
class BiscaneWalkPreLevelImageSetter final : public AbstractBindableComponent {
public:
    // Without a walk among the quests the picture stays as the layout has it. The sprite is
    // delivered to WaitForLoad, which may be after Bind() has returned.
    void Bind() override {
        if (const ServiceRef<IQuestModelManager> quests; quests && quests->GetFirstQuest<BiscaneWalkQuestModel>())
            BaseIsland::LoadPreLevelSprite(Delegate(this, &BiscaneWalkPreLevelImageSetter::WaitForLoad));
    }
    void Unbind() override {}

    static void Describe(TypeDescription<BiscaneWalkPreLevelImageSetter> type) {
        type.Base<AbstractBindableComponent>().Fields<&BiscaneWalkPreLevelImageSetter::preLevelBackground>();
    }

private:
    void WaitForLoad(const Ref<Sprite> &sprite) { preLevelBackground->SetSprite(sprite.Get()); }

    Ref<Image> preLevelBackground;
};
DESCRIBED_TYPE(BiscaneWalkPreLevelImageSetter, "Tarrowby.BiscaneWalkPreLevelImageSetter")

static bool HasOtherLevelButtons() { return Services::Config()->Get<IslandCanvasLayoutConfig>()->levelButtonABTest; }

// The button for one level of the walk. Fields that end in "ABTest" belong to a second design, which the configuration
// can choose.
class BiscaneWalkProgressBarButton final : public Component {
    using Self = BiscaneWalkProgressBarButton;

public:
    enum class ButtonState : int32_t { Available, Played, Locked };

    void Reset() {
        // Hides the parts of both designs, so that nothing of an earlier state is left. Missing
        // parts are skipped by Show.
        for (const auto &image : {buttonAvailable, buttonPlayed, buttonLocked})
            Show(image ? image->Host() : nullptr, false);
        for (const auto &part : {checkMark, checkMarkABTest, buttonLockedABTest})
            Show(part.Get(), false);
    }
    void ChangeState(ButtonState state) {
        // Reset comes first because it hides everything; in the other order the part for the new
        // state would be hidden again.
        Reset();
        SetSprites();
        // The second design has an object of its own for a locked level. For the other two states
        // both designs share the image, and SetSprites has already chosen its sprite.
        if (state == ButtonState::Locked)
            Show(levelButtonABTest ? buttonLockedABTest.Get() : buttonLocked->Host(), true);
        else
            Show((state == ButtonState::Played ? buttonPlayed : buttonAvailable)->Host(), true);
    }
    void SetSprites() {
        buttonAvailable->SetSprite((levelButtonABTest ? buttonAvailableSpriteABTest : buttonAvailableSprite).Get());
        buttonPlayed->SetSprite((levelButtonABTest ? buttonPlayedSpriteABTest : buttonPlayedSprite).Get());
    }

    static void Describe(TypeDescription<Self> type) {
        type.Base<Component>()
            .Fields<&Self::buttonAvailable, &Self::buttonPlayed, &Self::buttonLocked, &Self::checkMark,
                    &Self::checkMarkABTest, &Self::buttonLockedABTest, &Self::buttonAvailableSprite,
                    &Self::buttonPlayedSprite, &Self::buttonAvailableSpriteABTest, &Self::buttonPlayedSpriteABTest>();
    }

protected:
    void OnCreated() override { levelButtonABTest = HasOtherLevelButtons(); }

private:
    static void Show(SceneObject *part, bool isShown) {
        if (part)
            part->SetActive(isShown);
    }

    Ref<Image> buttonAvailable, buttonPlayed, buttonLocked;
    Ref<SceneObject> checkMark, checkMarkABTest;
    Ref<SceneObject> buttonLockedABTest;
    Ref<Sprite> buttonAvailableSprite, buttonPlayedSprite;
    Ref<Sprite> buttonAvailableSpriteABTest, buttonPlayedSpriteABTest;

    bool levelButtonABTest = false;
};
DESCRIBED_TYPE(BiscaneWalkProgressBarButton, "Tarrowby.BiscaneWalkProgressBarButton")

// Shows how far the player is on the walk. The animator gets the number of the level, plus five for the second design
// of the buttons.
class BiscaneWalkProgressBarUpdater final : public AbstractBindableComponent {
    using Self = BiscaneWalkProgressBarUpdater;
    using ButtonState = BiscaneWalkProgressBarButton::ButtonState;

public:
    void Bind() override {
        levelProgression = ServiceRef<User>()->GetComponent<ILevelProgressionManager>();
        // In another world the levels would be those of that world's progression, so neither the
        // buttons nor the animator are touched.
        if (levelProgression->Type() != WorldType::BISCANE_WALK)
            return Services::GetLogger<Self>().Error(
                "BiscaneWalkProgressBarUpdater cannot be used when not in a BiscaneWalk world");
        SetProgressBarButtons();
        SetAnimatorProgress();
    }
    void Unbind() override { animationComponent->SetInteger(PROGRESS, 0); }

    void SetProgressBarButtons() {
        // One button fewer than MaxLevel() is set: with 6 these are all five, with 4 only the
        // first three, and the others keep their state.
        const int32_t current = levelProgression->CurrentLevel(), last = levelProgression->MaxLevel() - 1;
        for (int32_t i = 0; i < std::min(last, int32_t(buttonList.size())); ++i) {
            // Index i stands for level i + 1. With the player at level 3, indexes 0 and 1 are
            // Played, 2 is Available, and 3 and 4 are Locked.
            if (buttonList[size_t(i)])
                buttonList[size_t(i)]->ChangeState(i + 1 < current    ? ButtonState::Played
                                                   : i + 1 == current ? ButtonState::Available
                                                                      : ButtonState::Locked);
        }
    }
    void SetAnimatorProgress() {
        // Level 3 gives 3 in the first design and 8 in the second. For levels 1 to 5 the two
        // ranges don't meet.
        animationComponent->SetInteger(PROGRESS, levelProgression->CurrentLevel() + (levelButtonABTest ? 5 : 0));
    }

    static void Describe(TypeDescription<Self> type) {
        type.Base<AbstractBindableComponent>()
            .Fields<&Self::animationComponent, &Self::button1, &Self::button2, &Self::button3, &Self::button4,
                    &Self::button5>();
    }

protected:
    void OnCreated() override {
        AbstractBindableComponent::OnCreated();
        // The order matters, since a button's place in the list decides its level. A field left
        // empty keeps its place, and SetProgressBarButtons skips it.
        buttonList = {button1, button2, button3, button4, button5};
        levelButtonABTest = HasOtherLevelButtons();
    }

private:
    static constexpr std::string_view PROGRESS = "Progress";

    Ref<Animator> animationComponent;
    Ref<BiscaneWalkProgressBarButton> button1, button2, button3, button4, button5;

    std::vector<Ref<BiscaneWalkProgressBarButton>> buttonList;
    // Set by Bind(), which therefore has to run before SetProgressBarButtons or
    // SetAnimatorProgress.
    ILevelProgressionManager *levelProgression = nullptr;
    bool levelButtonABTest = false;
};
DESCRIBED_TYPE(BiscaneWalkProgressBarUpdater, "Tarrowby.BiscaneWalkProgressBarUpdater")

}
