/*
 * Drives the objects on the island map through whole scenes and checks what the player would see.
 * Most tests show a map for a given level, act on an object, step a number of frames and read the
 * result from the scene: which parts are active, which sprite is worn, which ships hang under the
 * airship. Animations run as routines that move on with the stepped frames, so the frame counts
 * decide whether a check falls before, during or after a change. The cloud is tested alone,
 * without a map.
 */
#include "Game/Accounts/ISocialHelper.h"
#include "Game/Events/MapEvents.h"
#include "Game/Map/Island/IslandFixture.h"
#include "Game/Map/Objects/IslandCloud.h"
#include "Game/Map/Objects/IslandPlayerIconComponent.h"
#include "Game/Player/Levels.h"
#include "Game/Profile/PlayerRecord.h"

#include "Hostside/Scene/Instantiate.h"

namespace Tarrowby {

namespace {

struct IslandObjectTest : IslandTest {
    using State = LevelButton::LevelButtonState;

    // Asks for activity in the whole hierarchy, so a part also counts as hidden when one of its
    // parents is switched off. The path must name an existing part, since the result of Find is
    // used at once.
    static bool Shows(const Component &object, std::string_view part) {
        return object.GetTransform()->Find(part)->Host()->IsActiveInHierarchy();
    }
    static std::string IcingOf(const LevelButton &button) {
        return button.GetTransform()->Find("Root/Body/Icing")->GetComponent<SpriteRenderer>()->Sprite()->Name();
    }
    // With false it lists the active ships, with true the inactive ones too. The second form
    // therefore also reveals a hidden ship that a swap has left behind.
    static std::vector<std::string> ShipsOnBoard(bool alsoHidden) {
        std::vector<std::string> keys;
        for (const auto *ship : Island().Airship()->GetComponentsInChildren<AirshipBehaviour>(alsoHidden))
            keys.push_back(ship->AirshipKey());
        return keys;
    }

    PointerEvent pointer;
};

TEST_F(IslandObjectTest, ButtonsWearTheirStateAndDifficultyInBothLooks) {
    // The map is shown anew after each change of the setting. With 101 as the current level, 99
    // and 100 are played, 101 is open, and 102 and 103 are locked; the difficulty picks the first
    // half of the sprite name.
    for (const bool isVariant : {false, true}) {
        Config().levelButtonABTest = isVariant;
        ShowMap(101);
        Step(30);
        for (const auto &[level, icing] : {std::pair(99, "round-played"),
                                           {100, "extreme-played"},
                                           {101, "round-open"},
                                           {102, "round-locked"},
                                           {103, "hard-locked"}}) {
            EXPECT_EQ(IcingOf(ButtonOf(level)), icing) << level;
            EXPECT_EQ(Shows(ButtonOf(level), "Glow"), level == 101) << level;
            EXPECT_EQ(Shows(ButtonOf(level), "Root/Body/Number"), level <= 101) << level;
        }
        EXPECT_EQ(Shows(ButtonOf(101), "Root/Flag"), isVariant);
    }

    LevelButton &button = ButtonOf(103);
    // Button 103 wore "hard-locked" until now. SetData passes no difficulty, so "round-open" can
    // come about only if Reset has dropped the old one.
    button.Reset();
    button.SetData(102, 0, State::Available);
    EXPECT_EQ(IcingOf(button), "round-open") << "From the pool it comes without its old difficulty";
}

TEST_F(IslandObjectTest, OnlyOpenButtonsTakeTaps) {
    ShowMap(7);
    std::vector<int32_t> clicked;
    Norvex::Services::Event()->AddEventHandler<LevelButtonClicked>(
        [&](LevelButtonClicked &event) { clicked.push_back(event.levelId); });
    // Taps a won, an open and a locked level in turn; the list may hold just the 7.
    for (const int32_t level : {6, 7, 8})
        ButtonOf(level).OnPointerClick(pointer);
    EXPECT_THAT(clicked, testing::ElementsAre(7)) << "Won levels aren't played again";

    ButtonOf(7).OnPointerDown(pointer);
    EXPECT_EQ(IcingOf(ButtonOf(7)), "round-open-pressed");
    // The button is switched off between press and release. The release must still take away the
    // pressed look, while the click that follows adds nothing to the one already counted.
    ButtonOf(7).Interactable = false;
    ButtonOf(7).OnPointerUp(pointer);
    ButtonOf(7).OnPointerClick(pointer);
    EXPECT_EQ(IcingOf(ButtonOf(7)), "round-open");
    EXPECT_EQ(clicked.size(), 1);
}

TEST_F(IslandObjectTest, StarsComeOneByOneAndTheNextButtonOpensWithItsGlow) {
    ShowMap(7);
    // The stars are set before the routine starts, because it shows as many as the level holds.
    // With 2, the left star is there before the first frame is stepped, the middle one follows
    // within 30 frames, and the right one stays hidden.
    Player().GetComponent<ILevelProgressionManager>()->Levels()[7].SetStars(2);
    const Routine completion = Manager().StartRoutine(ButtonOf(7).CompleteLevel());
    EXPECT_TRUE(Shows(ButtonOf(7), "Root/Stars/Left/Star"));
    EXPECT_FALSE(Shows(ButtonOf(7), "Root/Stars/Middle/Star"));
    Step(30);
    EXPECT_TRUE(completion.IsOver());
    EXPECT_TRUE(Shows(ButtonOf(7), "Root/Stars/Middle/Star"));
    EXPECT_FALSE(Shows(ButtonOf(7), "Root/Stars/Right/Star"));

    const Routine opening = Manager().StartRoutine(ButtonOf(8).UnlockButton());
    // The glow is still off when the routine has just begun, which shows that it comes with the
    // opening.
    EXPECT_FALSE(Shows(ButtonOf(8), "Glow"));
    Step(50);
    EXPECT_TRUE(opening.IsOver());
    EXPECT_TRUE(Shows(ButtonOf(8), "Glow"));
}

TEST_F(IslandObjectTest, AFriendStandsAtTheLevelThatHeHasComeTo) {
    struct OneFriend final : ISocialHelper {
        std::vector<PlayerPtr> GetVisibleFriends() const override {
            return {std::make_shared<PlayerProfile>(PlayerProfile{.Id = "ann", .Level = 9})};
        }
        NoFriends WhyNone() const override { return NoFriends::HasNone; }
    };
    // Bound before ShowMap, so that the friend is already known when the buttons are set up.
    Norvex::Services::Container().BindInstance<ISocialHelper>(std::make_shared<OneFriend>());
    ShowMap(7);
    EXPECT_TRUE(Shows(ButtonOf(9), "Friend/Portrait"));
    EXPECT_FALSE(Shows(ButtonOf(8), "Friend/Portrait"));
}

TEST_F(IslandObjectTest, OfTwoQuickSwapsOnlyTheSecondShipComes) {
    using testing::ElementsAre;
    ShowMap(7);
    Step(5);
    IslandAirship &airship = *Island().Airship();
    // Both swaps are asked for within one frame. The second replaces the goal of the first, so the
    // cupcake ship isn't even found among the hidden ones later.
    airship.SwapShip("airship_cupcake");
    airship.SwapShip("airship_moon");
    Step(6);
    EXPECT_THAT(ShipsOnBoard(false), ElementsAre("airship_default")) << "The old one is still leaving";
    Step(30);
    EXPECT_THAT(ShipsOnBoard(true), ElementsAre("airship_moon"));
    EXPECT_EQ(Player().CurrentAirship(), "airship_moon");

    airship.SwapShip("airship_croissant");
    Step(6);
    // Switching the airship off in the middle of the swap cuts the animation short. One frame
    // after it comes back, the new ship must be the sole active one.
    airship.SetActive(false);
    airship.SetActive(true);
    Step();
    EXPECT_THAT(ShipsOnBoard(false), ElementsAre("airship_croissant")) << "A swap that is cut short still ends";

    airship.SetActive(false);
    // The player's ship changes while the airship is inactive and no SwapShip is called, so it has
    // to compare itself with the player when it is activated.
    Player().SetCurrentAirship("airship_cupcake");
    airship.SetActive(true);
    Step(6);
    EXPECT_THAT(ShipsOnBoard(false), ElementsAre("airship_cupcake")) << "He has got it elsewhere";
}

TEST_F(IslandObjectTest, TheAirshipLandsOnItsTarget) {
    ShowMap(7);
    const Routine landing = Manager().StartRoutine(Island().Airship()->LandAirship(&ButtonOf(9)));
    Step(30);
    EXPECT_FALSE(landing.IsOver());
    Step(60);
    EXPECT_TRUE(landing.IsOver());
    EXPECT_LT((Island().Airship()->Position() - ButtonOf(9).Position()).Magnitude(), 1e-4f);
}

TEST_F(IslandObjectTest, ACloudIsAsNewAfterAReset) {
    ContentLoader &content = ContentLoader::Current();
    IslandCloud &cloud = *Instantiate(content.Load<IslandCloud>("map/objects/Cloud"));
    const SpriteRenderer &renderer = *cloud.GetComponent<SpriteRenderer>();
    cloud.Fade(0.25f);
    // The two fades add up: 1 - 0.25 - 0.25 = 0.5. These values are exact in binary, so the check
    // can use plain equality.
    cloud.Fade(0.25f);
    cloud.UpdateSprite(content.Load<Sprite>("pictures/background/cloud-1").Get());
    // The second sprite has no effect: once a cloud has been given one, it keeps "cloud-1" until
    // it is reset.
    cloud.UpdateSprite(content.Load<Sprite>("pictures/background/cloud-2").Get());
    cloud.setBlurOn(30, Color::White);
    EXPECT_EQ(renderer.Color().a, 0.5f);
    EXPECT_EQ(renderer.Sprite()->Name(), "cloud-1");
    EXPECT_EQ(renderer.SharedMaterial()->GetFloat("_blurY"), 30);
    // The blur must go to a material of the cloud's own. Written to the loaded asset, it would
    // show on whatever else uses that material.
    EXPECT_NE(content.Load<Material>("map/objects/BlurredMaterial")->GetFloat("_blurY"), 30);

    cloud.Reset();
    EXPECT_EQ(renderer.Color().a, 1);
    EXPECT_EQ(renderer.Sprite()->Name(), "cloud-bank-1");
    EXPECT_FALSE(renderer.SharedMaterial()->HasProperty("_blurY"));
}

}

}
