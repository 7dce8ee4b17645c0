/*
 * Checks the texts, bars and images of badges on the map against fake events. Badge puts the
 * object together by hand: it adds the child parts, finds the badge's type by name, points the
 * fields at the parts through reflection, and sets the event's id before the object becomes
 * active. The fake event must already be in the manager under the id "event" by then, since the
 * badge looks for it once it runs.
 */
#include "Game/EventKit/FakeEvents.h"
#include "Game/GameFixture.h"

#include "Game/EventKit/Level/ILevelEventTraits.h"
#include "Game/LiveEvents/CrownRace/ICrownRacePVPModel.h"
#include "Game/LiveEvents/TallCake/ITierChallengeModels.h"
#include "Game/Map/Badges/ModelBadges.h"

#include "Engine/LiveEvents/IQuestModelManager.h"
#include "Engine/Services/BlockadeService.h"
#include "Engine/UI/Controls/FillImages.h"
#include "Foundation/FieldType.h"
#include "Hostside/Canvas/Image.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {
namespace {

struct Race : FakeEventModel, ICrownRacePVPModel, Target {
    FAKE_PROPERTY(int32_t, EventProgress)
    int32_t EventProgressTotal() const override { return 10; }
    int32_t CurrentAttempt() const override { return 1; }
    int32_t GetNumTrophiesForAttempt(int32_t, std::string &) const override { return 0; }
    bool CanLoseProgress() const override { return false; }
};
struct FakeQuest : FakeEventModel, virtual Norvex::IQuestModel, Target {
    Dictionary ConfigTree() const override { return nullptr; }
    Dictionary Config() const override { return nullptr; }
    Dictionary StateObject() const override { return nullptr; }
    std::vector<std::string> SubQuestIds() const override { return {}; }
    FAKE_PROPERTY(Norvex::QuestModelState, State)
    FAKE_PROPERTY(float, Progress)
    FAKE_PROPERTY(bool, PreviouslyCompleted)
    FAKE_PROPERTY(bool, PreviouslyExpired)
};
struct Collection : FakeQuest, ICollectionEvent {
    std::string ObjectType() const override { return "Piece"; }
    std::string Variant() const override { return "Strawberry"; }
    int32_t Amount() const override { return 10; }
    // Differs from what Progress gives in the test, so a badge that took its count from here would
    // show 3.
    int32_t GetCount(bool) const override { return 3; }
    bool CanMakeProgressOnLevelWin() const override { return true; }
};

struct MapBadgesTest : GameTest {
    MapBadgesTest() { Norvex::Services::Container().BindInstance<Norvex::IEventModelManager>(events); }

    // Makes a badge whose fields refer to its children "Text", "Time", "Bar" and "Image".
    BaseEventBadge &Badge(const std::string &type, const std::vector<std::pair<std::string, std::string>> &fields) {
        const Ref<SceneObject> object = SceneObject::New(type);
        // Inactive until the fields and the id are set, so that the badge doesn't start without
        // them.
        object->SetActive(false);
        AddPart<Label>(*object, "Text");
        AddPart<Label>(*object, "Time");
        AddPart<Norvex::FilledSlicedImage>(*object, "Bar");
        AddPart<Image>(*object, "Image");
        Component &badge = *object->AddComponent(*Type::Find("Tarrowby." + type));
        for (const auto &[name, part] : fields) {
            const Field &field = *Type::OfObject(badge).FindField(name);
            // The cast to void gives the start of the whole object. The badge's Component part may
            // lie elsewhere in it, and a field's place is reckoned from the start.
            field.type->Set(field.In(dynamic_cast<void *>(&badge)),
                            ToValue(object->GetTransform()->Find(part)->GetComponents<Component>().back()));
        }
        // Throws if the type has no id to set, so a wrong type name can't pass unnoticed.
        dynamic_cast<IBadgeWithId &>(badge).SetId("event");
        object->SetActive(true);
        Step(3);
        return dynamic_cast<BaseEventBadge &>(badge);
    }
    template <typename T>
    static void AddPart(const SceneObject &object, const char *name) {
        SceneObject *part = SceneObject::New(name);
        part->GetTransform()->SetParent(object.GetTransform());
        part->AddComponent<T>();
    }
    static std::string TextOf(const Component &badge, const char *part = "Text") {
        return badge.GetTransform()->Find(part)->GetComponent<Label>()->Text();
    }
    static float FillOf(const Component &badge) {
        return badge.GetTransform()->Find("Bar")->GetComponent<Norvex::FilledSlicedImage>()->FillAmount();
    }

    std::shared_ptr<FakeEventModelManager> events = std::make_shared<FakeEventModelManager>();
};

TEST_F(MapBadgesTest, TheyCountNoFurtherThanTheirGoalAndRoundToWholeSteps) {
    // Ties the server's time to the test's clock before the badge is made, so the time left
    // doesn't depend on the real clock.
    ServersTime::Hear(clock.UtcNow());
    // Two more than the goal of 10: the text stops at 10/10 and the bar at 1, not at 1.2.
    events->Add<Race>("event").theEventProgress = 12;
    const BaseEventBadge &race =
        Badge("CrownRacePVPBadge", {{"fractionComplete", "Text"}, {"progressBar", "Bar"}, {"timer", "Time"}});
    EXPECT_EQ(TextOf(race), "10/10");
    EXPECT_FLOAT_EQ(FillOf(race), 1);
    EXPECT_EQ(TextOf(race, "Time"), "1s");

    // The next event has the same id, so the race has to go first for the new badge to find the
    // collection.
    events->models.clear();
    events->Add<Collection>("event").theProgress = 0.25f;
    const BaseEventBadge &stars =
        Badge("StarBiscaneQuestBadge", {{"fractionComplete", "Text"}, {"progressBar", "Bar"}, {"image", "Image"}});
    // A quarter of 10 is 2.5, which the text shows as 2, while the bar keeps the exact 0.25.
    EXPECT_EQ(TextOf(stars), "2/10");
    EXPECT_FLOAT_EQ(FillOf(stars), 0.25f);
    // AddPart sets no sprite, so one that is found here was put in by the badge.
    EXPECT_TRUE(stars.GetTransform()->Find("Image")->GetComponent<Image>()->Sprite());
}

}
}
