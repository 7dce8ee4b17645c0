/*
 * Builds level icons on bare scene objects, fills their private references by field name and calls
 * Bind by hand, so no level screen has to lay them out. What counts is the state Bind leaves
 * behind: whether an image or label is enabled, which sprite it carries and which text goes with
 * it.
 */
#include "Engine/Services/Configuration/ConfigService.h"
#include "Game/Configuration/DifficultyMappingConfig.h"
#include "Game/GameFixture.h"
#include "Game/Levels/LevelIcons.h"
#include "Hostside/Scene/ContentLoader.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {
namespace {

using LevelIconsTest = GameTest;

TEST_F(LevelIconsTest, TheDifficultyHasAPictureAndANameThatStayForUnknownOnes) {
    ChooseToPlay();
    Await(CanvasViewType::PRE_LEVEL);
    Image &image = *SceneObject::New<RectTransform>("Icon")->AddComponent<Image>();
    DifficultyIcon &icon = *image.AddComponent<DifficultyIcon>();
    List medals;
    for (const std::string medal : {"bronze", "silver", "gold"})
        medals.Add(ToValue(ContentLoader::Current().Load<Sprite>("pictures/icons/medal-" + medal).Get()));
    Instance::Of(icon).Set("difficultyIconImage", ToValue(&image));
    Instance::Of(icon).Set("difficultyIconSprites", medals);

    // The rows share one icon, so their order matters: 4 and 0 have no medal of their own and
    // expect the picture and name that 3 left behind. Only 0 also hides the image.
    const std::tuple<int32_t, bool, std::string> cases[] = {{1, true, "medal-bronze Hard"},
                                                            {2, true, "medal-silver Very hard"},
                                                            {3, true, "medal-gold Ultra hard"},
                                                            {4, true, "medal-gold Ultra hard"},
                                                            {0, false, "medal-gold Ultra hard"}};
    for (const auto &[indicator, isShown, shown] : cases) {
        // Overwrites the entry in the live configuration, so Bind has to read it anew on each
        // pass.
        Norvex::Services::Config()->Get<DifficultyMappingConfig>()->indicators["1"] = indicator;
        icon.Bind();
        EXPECT_EQ(image.IsEnabled(), isShown) << indicator;
        EXPECT_EQ(Ref(image.Sprite())->Name() + " " + icon.LevelDifficultyText(), shown);
    }
}

TEST_F(LevelIconsTest, APieceIsNotAnnouncedWithoutItsFeature) {
    Image &image = *SceneObject::New<RectTransform>("Icon")->AddComponent<Image>();
    Label &label = *SceneObject::New<RectTransform>("Text")->AddComponent<Label>();
    BreakerUpdateIcon &icon = *image.AddComponent<BreakerUpdateIcon>();
    Instance::Of(icon).Set("breakerUpdateIconImage", ToValue(&image));
    Instance::Of(icon).Set("breakerUpdateText", ToValue(&label));
    icon.Bind();
    // Both must be off; one of them left enabled makes the condition true and fails the test.
    EXPECT_FALSE(image.IsEnabled() || label.IsEnabled());
}

}
}
