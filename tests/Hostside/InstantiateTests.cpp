/*
 * Copies object trees and loads templates from JSON, then checks references, values, order and
 * error messages. Badge has described fields of several kinds, so one component shows what copying
 * and loading do with each. The fixture gives each test an empty content folder: Write puts JSON
 * files there, Load returns the root of a template, and Instantiate makes a live copy of it.
 * Faults in a template don't stop it from loading; they are collected, and TakeErrors returns them
 * in the order in which they were found.
 */
#include "Foundation/Describe.h"
#include "Hostside/Scene/ContentLoader.h"
#include "Hostside/Scene/EventList.h"
#include "Hostside/Scene/Instantiate.h"
#include "Hostside/Scene/Template.h"
#include "StageFixture.h"

#include <filesystem>
#include <fstream>

using testing::ElementsAre;

namespace {

struct Badge : Component {
    // The description decides what happens to a member: Fields are copied and can be set from JSON
    // by name, State is left out of a copy, and Methods can be called by name from events and
    // messages. The counter of creations isn't described at all.
    static void Describe(TypeDescription<Badge> type) {
        type.Base<Component>()
            .Fields<&Badge::label, &Badge::title, &Badge::neighbour, &Badge::parts, &Badge::burst, &Badge::settings,
                    &Badge::onShown>()
            .State<&Badge::shows>("shows")
            .Methods<&Badge::Show, &Badge::Follow, &Badge::MoveTo, &Badge::Fail>();
    }
    // Counts the badges that have really begun. Those on inactive objects or in a template's model
    // don't get here.
    void OnCreated() override { ++creations; }
    void Show(std::string text) {
        ++shows;
        label = text;
    }
    // Takes a Transform, so an event that names an object has to hand over that object's
    // Transform.
    void Follow(Ref<Transform> other) { title = other->Host(); }
    void MoveTo(Vector3 place) { GetTransform()->SetPosition(place); }
    void Fail() { throw Error("failed"); }

    std::string label = "none";
    Ref<SceneObject> title;
    Ref<Badge> neighbour;
    std::vector<Ref<Transform>> parts;
    Ref<SceneObject> burst;
    Value settings;
    EventList onShown;
    int shows = 0;
    static inline int creations = 0;
};
// JSON may use this full name or just "Badge".
DESCRIBED_TYPE(Badge, "Tests.Badge")

// A component that needs a Badge, and adds one to its object.
struct Uniform : Component {
    static void Describe(TypeDescription<Uniform> type) { type.Base<Component>(); }
    // Takes a Badge that is already there, and adds one only if there is none. Copying has to
    // reckon with both cases.
    void OnAttached() override { GetOrAddComponent<Badge>(); }
};
DESCRIBED_TYPE(Uniform, "Tests.Uniform")

class InstantiateTest : public StageTest {
protected:
    InstantiateTest() {
        // The counter is static and would otherwise carry over from the test before.
        Badge::creations = 0;
        std::filesystem::create_directories(folder);
        ContentLoader::SetFolder(folder);
    }
    ~InstantiateTest() override { std::filesystem::remove_all(folder); }

    void Write(std::string_view name, std::string_view text) {
        // The stream is a temporary, so the file is written and closed at the end of this
        // statement, before Load can read it.
        std::ofstream(folder / (std::string(name) + ".json")) << text;
    }
    // Returns the template's own root and not a copy, or null if there is no such template. A name
    // such as "Shop#Text" means a template within the file.
    static SceneObject *Load(std::string_view name) {
        const Ref<Template> asset = ContentLoader::Current().Load<Template>(name);
        return asset ? asset->Root() : nullptr;
    }

    // Named after the running test, so that tests don't see each other's files. It is initialised
    // before the constructor's body, which creates the folder.
    const std::filesystem::path folder =
        std::filesystem::path(testing::TempDir()) / testing::UnitTest::GetInstance()->current_test_info()->name();
};

}

TEST_F(InstantiateTest, ReferencesInsideTheTreeGoToTheCopy) {
    SceneObject *outer = SceneObject::New("outer");
    SceneObject *root = SceneObject::New("root");
    SceneObject *child = SceneObject::New("child", root->GetTransform());
    Badge *badge = root->AddComponent<Badge>();
    badge->neighbour = child->AddComponent<Badge>();
    badge->title = outer;
    // One reference into the tree and one out of it: in the copy, the first must go to the copied
    // child and the second stay with outer.
    badge->parts = {child->GetTransform(), outer->GetTransform()};
    badge->settings = Dictionary{{"coins", 5}};
    // Sets the label, a field, to "now" and the state shows to 1. The copy gets the label but
    // starts with 0 shows.
    badge->Show("now");
    child->GetTransform()->SetLocalPosition({1, 2, 3});

    // Copying a component copies its whole object and returns the matching component of the copy.
    const Badge *copy = Instantiate(badge, outer->GetTransform());
    const Transform *childCopy = copy->GetTransform()->Child(0);
    EXPECT_EQ(copy->Name(), "root(Clone)");
    EXPECT_EQ(copy->GetTransform()->Parent(), outer->GetTransform());
    EXPECT_EQ(copy->neighbour, childCopy->GetComponent<Badge>());
    EXPECT_EQ(copy->title, outer);
    EXPECT_THAT(copy->parts, ElementsAre(childCopy, outer->GetTransform()));
    EXPECT_EQ(copy->label, "now");
    EXPECT_EQ(copy->shows, 0);
    EXPECT_EQ(childCopy->LocalPosition(), Vector3(1, 2, 3));
    // Changed after copying, to show that the copy has a dictionary of its own and still holds 5.
    badge->settings.AsDictionary().Set("coins", 6);
    EXPECT_EQ(copy->settings.AsDictionary()["coins"], Value(5));
}

TEST_F(InstantiateTest, WhatAComponentBringsAlongIsCopiedOnce) {
    const Uniform *uniform = SceneObject::New("guard")->AddComponent<Uniform>();
    uniform->GetComponent<Badge>()->label = "sergeant";
    // In each copy the new Uniform brings a Badge of its own. The original's Badge must be copied
    // into that one and not added as a second. Copying the copy shows that this holds again.
    const std::vector<Badge *> badges = Instantiate(Instantiate(uniform))->GetComponents<Badge>();
    ASSERT_EQ(badges.size(), 1);
    EXPECT_EQ(badges[0]->label, "sergeant");
}

TEST_F(InstantiateTest, ComponentsKeepTheirOrderWhereverOthersWereBroughtAlong) {
    const Uniform *first = SceneObject::New("guard")->AddComponent<Uniform>();
    // Without its Badge, the first Uniform is followed by the second, which brings a new one. The
    // order is then Uniform, Uniform, Badge, while in a copy the first Uniform would already bring
    // the Badge.
    DestroyImmediate(first->GetComponent<Badge>());
    const Uniform *second = first->AddComponent<Uniform>();
    const Uniform *copy = Instantiate(second);
    // The result must match the component that was passed, the second of the two.
    EXPECT_EQ(copy->GetComponents<Uniform>()[1], copy);
    EXPECT_EQ(copy->GetComponents<Badge>().size(), 1);
}

TEST_F(InstantiateTest, ACopyOfAnInactiveObjectBeginsOnceItIsActivated) {
    SceneObject *original = SceneObject::New("original");
    original->SetActive(false);
    original->AddComponent<Badge>();
    SceneObject *copy = Instantiate(original);
    // The copy is inactive like its original, so neither badge has begun. The original stays
    // inactive, so the one creation below is the copy's.
    EXPECT_EQ(Badge::creations, 0);
    copy->SetActive(true);
    EXPECT_EQ(Badge::creations, 1);
}

TEST_F(InstantiateTest, TemplatesNameTheirPartsByPath) {
    // The title names a child of Star itself, and must still do so when Star is used within
    // another template.
    Write("Star", R"({"type": "Template", "object": {
        "name": "Star", "scale": [2, 2, 2],
        "components": {"Badge": {"label": "star", "title": "Glow"}},
        "children": [{"name": "Glow", "children": [{"name": "Core"}]}]}})");
    // Paths start at the template's root, so the title deep in the header also finds "Star 2" by
    // its name; "." is the root itself. "#Burst" is another template in the same file, and "Badge
    // 2" a second component of the same class. Children listed under "Star 2" change the parts of
    // Star that they name, as "Glow/Core" does, and add those that Star lacks, as "More".
    Write("Reward", R"({"type": "Template", "object": {
        "name": "Reward", "position": [0, 1.5, 0],
        "components": {
            "Badge": {"title": "Header/Title", "neighbour": "Star 2", "parts": ["Header", "."], "burst": "#Burst"},
            "Badge 2": {"label": "second"}
        },
        "children": [
            {"name": "Header", "active": false, "children": [
                {"name": "Title", "components": {"Tests.Badge": {"neighbour": "Star 2"}}}]},
            {"name": "Star 2", "template": "Star", "components": {"Badge": {"label": "gold"}},
             "children": [{"name": "Glow", "active": false}, {"name": "Glow/Core", "scale": [3, 3, 3]},
                          {"name": "More"}]}
        ]},
        "#Burst": {"type": "Template", "object": {"components": {"Badge": {"neighbour": "#Spark"}}}},
        "#Spark": {"type": "Template", "object": {"components": {"Badge": {"label": "spark"}}}}})");
    SceneObject *model = Load("Reward");
    ASSERT_TRUE(model);
    // Even an enabled component on the model doesn't begin, since a model only serves to be
    // copied. Nor may it be destroyed, as the next lines show.
    model->GetTransform()->Find("Header")->AddComponent<Badge>()->SetEnabled(true);
    EXPECT_EQ(Badge::creations, 0);
    EXPECT_THROW(DestroyImmediate(model), InvalidOperationError);

    const SceneObject *reward = Instantiate(model);
    const Transform *place = reward->GetTransform();
    const std::vector<Badge *> badges = reward->GetComponents<Badge>();
    const Transform *star = place->Find("Star 2");
    ASSERT_EQ(badges.size(), 2u);
    EXPECT_EQ(place->Position(), Vector3(0, 1.5f, 0));
    EXPECT_EQ(badges[0]->title, place->Find("Header/Title")->Host());
    EXPECT_EQ(badges[0]->neighbour, star->GetComponent<Badge>());
    EXPECT_THAT(badges[0]->parts, ElementsAre(place->Child(0), place));
    // A reference to another template leads to that template's root and isn't copied along.
    // Without a name in its JSON, the root is named after its key.
    EXPECT_EQ(badges[0]->burst, Load("Reward#Burst"));
    EXPECT_EQ(badges[0]->burst->Name(), "Burst");
    EXPECT_EQ(badges[0]->burst->GetComponent<Badge>()->neighbour->label, "spark");
    EXPECT_EQ(badges[1]->label, "second");
    EXPECT_EQ(place->Find("Header/Title")->GetComponent<Badge>()->neighbour, star->GetComponent<Badge>());

    EXPECT_EQ(star->LocalScale(), Vector3(2, 2, 2));
    // The label given in Reward replaces "star", while the scale and the title, which it doesn't
    // give, come from Star.
    EXPECT_EQ(star->GetComponent<Badge>()->label, "gold");
    EXPECT_EQ(star->GetComponent<Badge>()->title, star->Child(0)->Host());
    EXPECT_EQ(star->ChildCount(), 2);
    EXPECT_FALSE(star->Child(0)->Host()->IsActiveSelf());
    EXPECT_EQ(star->Find("Glow/Core")->LocalScale(), Vector3(3, 3, 3));
    // Two badges of the reward and one of the star have been created. The title's hasn't, as its object is inactive.
    EXPECT_EQ(Badge::creations, 3);
}

TEST_F(InstantiateTest, ParametersAndShortPathsReachIntoATemplate) {
    // A parameter leads a value to one or more places: "title" sets the text of Title, itself a
    // parameter that leads to a Badge's label, and the tag of the root. "items" fills the children
    // of List. A path may leave out steps in between, so "Page/Title" finds "Page/Head/Title" and
    // "Page/Offer" finds an item in the list.
    Write("Shop", R"({"type": "Template", "object": {
        "template": "#Card", "title": "Shop", "note": null,
        "items": [{"name": "Offer", "template": "#Text", "text": "Sale"}, {"name": "Rest", "template": "#Text", "text": null}],
        "components": {"Badge": {"title": "Page/Offer", "neighbour": "Title"}},
        "children": [{"name": "Page/Title", "scale": [2, 2, 2]}]},
        "#Card": {"type": "Template", "object": {
            "parameters": {"title": ["Title:text", "tag"], "note": "Note:text", "items": "List:children"},
            "children": [{"name": "Page", "children": [
                {"name": "Head", "children": [{"name": "Title", "template": "#Text"}]},
                {"name": "Note", "template": "#Text"},
                {"name": "List", "active": false}]}]}},
        "#Text": {"type": "Template", "object": {"parameters": {"text": "Badge.label"}, "components": {"Badge": {}}}}})");
    const SceneObject *shop = Instantiate(Load("Shop"));
    const Transform *title = shop->GetTransform()->Find("Page/Head/Title");
    const Badge *badge = shop->GetComponent<Badge>();
    EXPECT_EQ(badge->neighbour, title->GetComponent<Badge>());
    EXPECT_EQ(badge->neighbour->label, "Shop");
    EXPECT_EQ(shop->Tag(), "Shop");
    EXPECT_EQ(title->LocalScale(), Vector3(2, 2, 2));
    EXPECT_EQ(badge->title->GetComponent<Badge>()->label, "Sale");
    // List is inactive in Card, and giving it items has switched it on.
    EXPECT_TRUE(badge->title->IsActiveInHierarchy());
    // Null switches off what the parameter leads to: the object Note here, and only the Badge of
    // Rest below, since "text" of #Text leads to a component.
    EXPECT_FALSE(shop->GetTransform()->Find("Page/Note")->Host()->IsActiveSelf());
    EXPECT_FALSE(shop->GetTransform()->Find("Page/List/Rest")->GetComponent<Badge>()->IsEnabled());
    // The values given to copies of #Text haven't changed the template itself.
    EXPECT_EQ(Load("Shop#Text")->GetComponent<Badge>()->label, "none");
}

TEST_F(InstantiateTest, FaultsInATemplateAreReportedWithTheirPlace) {
    // A name with a slash means a part that exists already, so "No/Where" is a fault and not a new
    // child.
    Write("Broken", R"({"type": "Template", "object": {
        "name": "Broken",
        "components": {
            "Badge": {"title": "Nowhere", "lable": "x"}
        },
        "children": [7, {"name": "No/Where"}]
    }})");
    const SceneObject *model = Load("Broken");
    ASSERT_TRUE(model);
    EXPECT_TRUE(model->GetComponent<Badge>());
    EXPECT_THAT(TakeErrors(),
                ElementsAre("Broken.json:6: object.children[0]: Expected an object",
                            "Broken.json:6: object.children[1]: The template has no \"No/Where\"",
                            "Broken.json:4: object.components.Badge.title: There is no SceneObject \"Nowhere\"",
                            "Broken.json:4: object.components.Badge.lable: Tests.Badge has no such field; "
                            "did you mean \"label\"?"));
}

TEST_F(InstantiateTest, WhoGivesAParameterIsNotBlamedForWhatItMeans) {
    // Each place that a parameter leads to is checked by itself, so "icon" yields two faults.
    // Parameters count as names too, hence the hint "text" for "txet".
    Write("Shop", R"({"type": "Template", "object": {
        "parameters": {"text": "Titel:Badge.label", "icon": ["Bagde.title", "Badge.titel"], "note": "txet"}}})");
    Write("Sale", R"({"type": "Template", "object": {"template": "Shop", "text": "x", "icon": ".", "note": "x"}})");
    ASSERT_TRUE(Load("Sale"));
    // Sale uses the parameters correctly, so the faults are placed in Shop.json, where they are
    // declared, and none in Sale.json.
    EXPECT_THAT(TakeErrors(),
                ElementsAre("Shop.json:2: object.parameters.text: The template has no \"Titel\"",
                            "Shop.json:2: object.parameters.icon: There is no class \"Bagde\"; did you mean \"Badge\"?",
                            "Shop.json:2: object.parameters.icon.titel: Tests.Badge has no such field; "
                            "did you mean \"title\"?",
                            "Shop.json:2: object.parameters.note.txet: Hostside.Transform has no such field; "
                            "did you mean \"text\"?"));
}

// A missing template or class is reported once, not again for everything that it would have brought.
TEST_F(InstantiateTest, WhatATemplateOrClassWouldBringIsNotMissed) {
    // A scene can be found by its name but not used as a template, which is a different fault from
    // a missing one.
    Write("Level", R"({"type": "Scene", "objects": []})");
    // The only place that "text" leads to belongs to the misspelt class. So just the class is
    // reported, and not the parameter or those who use it.
    Write("Card", R"({"type": "Template", "object": {
        "parameters": {"text": "Title:Badge.label"}, "children": [{"name": "Title", "components": {"Bagde": {}}}]}})");
    // Since "tmeplate" is misspelt, Card's parts are missing from the first child. The paths to
    // Title and the "text" given there fail only for that reason and aren't reported. Shop within
    // itself is refused, as it would never end.
    Write("Shop", R"({"type": "Template", "object": {
        "components": {"Badge": {"title": "Card/Title", "neighbour": "Title", "lable": "x"}},
        "children": [
            {"name": "Card", "tmeplate": "Card", "text": "Sale", "children": [{"name": "Page/Title"}]},
            {"template": "Nothing", "text": "Sale"},
            {"template": "Shop", "text": "Sale"},
            {"template": "Level", "text": "Sale"},
            {"template": "Card", "text": "Sale", "price": 5}]}})");
    ASSERT_TRUE(Load("Shop"));
    EXPECT_THAT(TakeErrors(),
                ElementsAre("Card.json:2: object.children[0].components.Bagde: There is no class \"Bagde\"; "
                            "did you mean \"Badge\"?",
                            "Shop.json:5: object.children[1].template: There is no SceneObject \"Nothing\"",
                            "Shop.json:6: object.children[2].template: A template cannot contain itself",
                            "Shop.json:7: object.children[3].template: \"Level\" is no template",
                            "Shop.json:2: object.components.Badge.lable: Tests.Badge has no such field; "
                            "did you mean \"label\"?",
                            "Shop.json:4: object.children[0].tmeplate: Hostside.Transform has no such field; "
                            "did you mean \"template\"?"));

    // "price" isn't reported as unknown, since it might belong to Card's missing class "Bagde". That also holds after
    // an editor has saved Page.
    const std::string page = R"({"type": "Template", "object": {"template": "Card"}})";
    Write("Page", page);
    ASSERT_TRUE(Load("Page"));
    // Adopts the same text again, as saving would. What is known of Card's missing class has to
    // reach Popup through the new Page as well.
    AssetLoader::Draft(ContentLoader::Current(), "Page", page).Adopt();
    Write("Popup", R"({"type": "Template", "object": {"template": "Page", "price": 5}})");
    ASSERT_TRUE(Load("Popup"));
    EXPECT_THAT(TakeErrors(), ElementsAre());
}

TEST_F(InstantiateTest, DesignersWireCallsToEvents) {
    // "with" gives a fixed value that is converted to the method's parameter: 3 becomes "3", and
    // [1, 2, 3] a Vector3. "passes" hands on the value with which the event is invoked, and
    // "object" gives a reference. SetActive isn't a method of Badge but of the object, so a call
    // can go to either.
    Write("Popup", R"({"type": "Template", "object": {
        "name": "Popup",
        "components": {"Badge": {"onShown": [
            {"target": "Panel", "call": "Fail"},
            {"target": "Panel", "call": "Show", "with": 3},
            {"target": "Footer", "call": "Show", "passes": true},
            {"target": "Footer", "call": "Follow", "object": "Panel"},
            {"target": "Footer", "call": "MoveTo", "with": [1, 2, 3]},
            {"target": "Footer", "call": "SetActive", "with": false}
        ]}},
        "children": [{"name": "Panel", "components": {"Badge": {}}}, {"name": "Footer", "components": {"Badge": {}}}]
    }})");
    const Transform *popup = Instantiate(Load("Popup"))->GetTransform();
    popup->GetComponent<Badge>()->onShown.Invoke("passed");
    EXPECT_EQ(popup->Child(0)->GetComponent<Badge>()->label, "3");
    EXPECT_EQ(popup->Child(1)->GetComponent<Badge>()->label, "passed");
    EXPECT_EQ(popup->Child(1)->GetComponent<Badge>()->title, popup->Child(0)->Host());
    EXPECT_EQ(popup->Child(1)->Position(), Vector3(1, 2, 3));
    EXPECT_FALSE(popup->Child(1)->Host()->IsActiveSelf());
    // The first call fails, yet the others have all been made: an error is logged and doesn't end
    // the list.
    EXPECT_THAT(TakeErrors(), ElementsAre("Error: failed"));

    // Finds the object by its name anywhere in the scene, here below the popup, and replaces the
    // label "3" from before.
    SendMessage("Panel", "Show", "message");
    EXPECT_EQ(popup->Child(0)->GetComponent<Badge>()->label, "message");
}
