/*
 * Checks that the hunt's map badge holds back a new score until its animation asks for it. A fake
 * hunt supplies the state, score and goal, and the badge is put together by hand on a standard
 * badge object. The order is the point of the test: the score changes first, then the map
 * animations play, and then the clip's event moves the ring.
 */
#include "Game/GameFixture.h"
#include "Game/LiveEvents/TreasureHunt/FakeTreasureHunts.h"

#include "Game/LiveEvents/TreasureHunt/TreasureHuntV2SharedAssets.h"
#include "Game/Map/Badges/StandardBadgeView.h"
#include "Game/Map/Badges/StandardEventModelBadge.h"

#include "Engine/Assets/AssetService.h"
#include "Foundation/FieldType.h"
#include "Hostside/Animation/ClipPlayer.h"
#include "Hostside/Scene/EventList.h"
#include "Hostside/Scene/Instantiate.h"

namespace Tarrowby {
namespace {

using enum Norvex::PlayerFacingStates;

struct ChestHunt : FakeTreasureHunt {
    FAKE_PROPERTY(Norvex::PlayerFacingStates, CurrentState)
    FAKE_PROPERTY(int32_t, Score)
    int32_t Goal() const override { return 4; }
};

struct ChestHuntBadgeTest : GameTest {
    void Set(Component &badge, std::string_view name, Object *part) {
        // The field is found by its name. The cast to void pointer gives the address of the whole
        // object, which can differ from that of its Component base.
        const Field &field = *Type::OfObject(badge).FindField(name);
        field.type->Set(field.In(dynamic_cast<void *>(&badge)), ToValue(part));
    }
    const Owned<DataAsset> chests = CreateAsset<TreasureHuntV2SharedAssets>();
};

TEST_F(ChestHuntBadgeTest, TheRingFillsWhenTheMapIsBack) {
    ChestHunt &hunt = ProvideEvent<ChestHunt>();
    hunt.theCurrentState = PROGRESS;
    hunt.theScore = 1;
    const Ref<SceneObject> object =
        Instantiate(Norvex::Services::Asset()->LoadSync<SceneObject>(WeakReference("events/shared/badges/Standard")));
    // The object stays off until the badge has its parts and its id, so that it does not start
    // without them.
    object->SetActive(false);
    Component &component = *object->AddComponent(*Type::Find("Tarrowby.TreasureHuntV2Badge"));
    const auto &view = *object->GetComponent<StandardBadgeView>();
    Set(component, "view", object->GetComponent<StandardBadgeView>());
    Set(component, "badgeAnimation", object->AddComponent<ClipPlayer>());
    Set(component, "sharedAssets", chests.get());
    auto &badge = dynamic_cast<StandardizedEventBadge &>(component);
    badge.SetId("event");
    object->SetActive(true);
    Step(3);
    // A score of 1 against the goal of 4.
    EXPECT_FLOAT_EQ(view.GetCurrentNormalizedProgress(), 0.25f);

    hunt.theScore = 3;
    Step(70);
    EXPECT_FLOAT_EQ(view.GetCurrentNormalizedProgress(), 0.25f) << "it waits for its clip";
    badge.PlayMapAnimations();
    // The test calls the clip's event itself, and the ring then moves on to 3 of 4.
    WiredCall(&component, "AnimationRadialInEvent").Invoke({});
    Step(80);
    EXPECT_FLOAT_EQ(view.GetCurrentNormalizedProgress(), 0.75f);
}

}
}
