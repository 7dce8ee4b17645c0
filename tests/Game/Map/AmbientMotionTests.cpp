/*
 * Tests the clouds that drift across the map once the last level has a score. The test builds a
 * sky and a CloudManager of its own, sets the manager's fields by name, and follows one cloud
 * through populating, animating and resetting.
 */
#include "Game/GameFixture.h"
#include "Game/Map/AmbientMotion.h"
#include "Game/Player/Levels.h"
#include "Hostside/Scene/ContentLoader.h"

namespace Tarrowby {
namespace {

using AmbientMotionTest = GameTest;

TEST_F(AmbientMotionTest, CloudsComeAfterTheLastLevelAndBeginAgainAtTheLeft) {
    // The map's own CloudManager would also move the clouds of this test.
    SceneObject::Find("Sky/Clouds")->SetActive(false);
    Transform *sky = SceneObject::New<RectTransform>("Sky")->GetTransform();
    const Instance manager =
        Instance::Of(*SceneObject::New<RectTransform>("Clouds", sky)->AddComponent<CloudManager>());
    manager.Set("cloudList", List{ToValue(ContentLoader::Current().Load<Sprite>("pictures/ui/coin").Get())});
    manager.Set("numberOfClouds", 4);
    manager.Set("timeOfTravelMin", 1);
    manager.Set("timeOfTravelMax", 2);
    // Unlocking the last level is not enough: the clouds stay disabled until that level has a
    // score.
    Player().SetUnlockedLevel(Player().MaxLevel());
    CloudManager::PopulateClouds();
    EXPECT_FALSE(CloudManager::CloudsEnabled());

    (*Player().GetComponent<Tarrowby::Levels>())[Player().MaxLevel()].SetScore(1);
    CloudManager::PopulateClouds();
    ASSERT_EQ(CloudManager::CloudsToAnimate().size(), 4u);

    const Ref<RectTransform> rect = CloudManager::CloudsToAnimate().back().Img->GetRectTransform();
    CloudManager::SetAnimate(true);
    // Stops at the first negative x, where the cloud begins again at -50, or after 20 steps of
    // 0.25 seconds, five seconds in all.
    for (int frame = 0; frame < 20 && rect->AnchoredPosition().x >= 0; ++frame)
        StepSeconds(0.25);
    EXPECT_EQ(rect->AnchoredPosition().x, -50);
    CloudManager::ResetClouds();
    Step();
    EXPECT_FALSE(rect);
}

}
}
