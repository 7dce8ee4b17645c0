/*
 * Checks the life of objects and components in a running stage: the order of their hooks, when
 * destruction takes effect, how components and transforms are found and placed, and what loading
 * or unloading a scene leaves behind. LifeRecorder components write each hook into one shared
 * list, and a test can plan an action for a hook, so that objects change or end in the middle of a
 * walk over them. Tests take the list after each action or frame, and drop what the setup has
 * written before they look at what matters.
 */
#include "Hostside/Scene/ContentLoader.h"
#include "Hostside/Scene/Instantiate.h"
#include "StageFixture.h"

#include <filesystem>
#include <fstream>

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// Lies outside the fixture because the recorders write to it without knowing the test. The
// fixture's constructor empties it, so notes from an earlier test do not count.
std::vector<std::string> notes;

// Notes every callback as "object: callback", and runs what the test has planned for it.
struct LifeRecorder : Component {
    void OnCreated() override { Note("created"); }
    void OnEnabled() override { Note("enabled"); }
    void OnStart() override { Note("start"); }
    void OnUpdate() override { Note("update"); }
    void OnLateUpdate() override { Note("late"); }
    void OnDisabled() override { Note("disabled"); }
    void OnDestroyed() override { Note("destroyed"); }
    void OnApplicationPause(bool isPaused) override {
        // Noted only on request, since even an object's first frame brings a resume, which would
        // turn up in the expectations of the other tests.
        if (notesPauses)
            Note(isPaused ? "pause" : "resume");
    }
    void OnApplicationQuit() override { Note("quit"); }

    void Note(const std::string &hook) {
        // Written before the plan runs, so that the hook stands in front of whatever its action
        // causes. Two recorders on one object write the same text.
        notes.push_back(Name() + ": " + hook);
        if (const auto plan = plans.find(hook); plan != plans.end())
            plan->second();
    }
    std::map<std::string, std::function<void()>> plans;
    bool notesPauses = false;
};

struct INamed {
    // Gives the interface a virtual table, which dynamic_cast needs. INamed is not a Component
    // itself, so a search for it has to look across the bases of a class.
    virtual ~INamed() = default;
};
struct Base : Component {};
struct Derived : Base, INamed {};

class SceneTest : public StageTest {
protected:
    SceneTest() { notes.clear(); }

    // On an active object the created and enabled hooks run during this call, which is why many
    // tests call Notes straight after their setup.
    static LifeRecorder *Add(std::string_view name, const Component *parent = nullptr) {
        return SceneObject::New(name, parent ? parent->GetTransform() : nullptr)->AddComponent<LifeRecorder>();
    }
    static std::vector<std::string> Notes() { return std::exchange(notes, {}); }
    std::vector<std::string> NotesAfterStep() {
        Step();
        return Notes();
    }
};

}

TEST_F(SceneTest, HooksOfATreeRunParentsFirstAndEndChildrenFirst) {
    SceneObject *root = SceneObject::New("root");
    root->SetActive(false);
    LifeRecorder *parent = root->AddComponent<LifeRecorder>();
    LifeRecorder *child = Add("child", parent);
    EXPECT_THAT(Notes(), IsEmpty());

    root->SetActive(true);
    // A parent gets both hooks before its child gets the first. In the frame below it is
    // different: all start hooks come before the first update, and all updates before the first
    // late one.
    EXPECT_THAT(Notes(), ElementsAre("root: created", "root: enabled", "child: created", "child: enabled"));
    EXPECT_THAT(NotesAfterStep(), ElementsAre("root: start", "child: start", "root: update", "child: update",
                                              "root: late", "child: late"));
    root->SetActive(false);
    root->SetActive(true);
    // Activating the tree again repeats neither created nor start.
    EXPECT_THAT(Notes(), ElementsAre("child: disabled", "root: disabled", "root: enabled", "child: enabled"));

    const Ref<LifeRecorder> reference = child;
    const Ref<SceneObject> rootReference = root;
    // Children are destroyed first, so the child's recorder is already gone here while the root
    // object still exists.
    parent->plans["destroyed"] = [&] {
        EXPECT_FALSE(reference);
        EXPECT_TRUE(rootReference);
    };
    // Only marks the object. The coming frame still updates the whole tree, and the end follows
    // after its late hooks.
    Destroy(root);
    EXPECT_TRUE(reference);
    EXPECT_THAT(NotesAfterStep(),
                ElementsAre("root: update", "child: update", "root: late", "child: late", "child: disabled",
                            "root: disabled", "child: destroyed", "root: destroyed"));
    EXPECT_FALSE(rootReference);
    EXPECT_THAT(NotesAfterStep(), IsEmpty());
}

TEST_F(SceneTest, UpdatesRunInTheOrderOfEnablingAndNewcomersJoinNextFrame) {
    LifeRecorder *first = Add("first"), *second = Add("second");
    Step();
    // Turning it off and on puts it behind second in the order of updates.
    first->SetEnabled(false);
    first->SetEnabled(true);
    Notes();
    second->plans["update"] = [second] {
        // Keeps the plan from adding another object in the next frame.
        second->plans.clear();
        Add("third");
    };
    // The newcomer is created and enabled inside second's update. It still gets its start and late
    // hooks in this frame, but its first update comes in the next.
    EXPECT_THAT(NotesAfterStep(), ElementsAre("second: update", "third: created", "third: enabled", "first: update",
                                              "third: start", "second: late", "first: late", "third: late"));
    EXPECT_THAT(NotesAfterStep(), ElementsAre("second: update", "first: update", "third: update", "second: late",
                                              "first: late", "third: late"));
}

TEST_F(SceneTest, HooksMayEndTheirOwnObject) {
    // Puts two recorders on an inactive object, with the action on the first. Nothing runs until
    // the caller activates it, and the second recorder shows which hooks are still given after the
    // action.
    const auto plan = [](std::string name, std::string hook, auto action) {
        SceneObject *object = SceneObject::New(name);
        object->SetActive(false);
        object->AddComponent<LifeRecorder>()->plans[hook] = [object, action] { action(object); };
        object->AddComponent<LifeRecorder>();
        return object;
    };
    const auto deactivate = [](SceneObject *object) { object->SetActive(false); };
    const auto destroy = [](SceneObject *object) { DestroyImmediate(object); };

    plan("a", "created", deactivate)->SetActive(true);
    // The first hook has switched the object off, so the second recorder is not even created, and
    // the first is not enabled.
    EXPECT_THAT(Notes(), ElementsAre("a: created"));
    plan("b", "enabled", deactivate)->SetActive(true);
    EXPECT_THAT(Notes(), ElementsAre("b: created", "b: created", "b: enabled", "b: disabled"));
    plan("c", "enabled", destroy)->SetActive(true);
    // Both recorders were created, so both are destroyed, but only the first had been enabled and
    // needs a disabled hook.
    EXPECT_THAT(Notes(),
                ElementsAre("c: created", "c: created", "c: enabled", "c: disabled", "c: destroyed", "c: destroyed"));
    plan("d", "update", destroy)->SetActive(true);
    Notes();
    // The second recorder loses its update, because the object is gone by then. It was enabled, so
    // it is disabled too.
    EXPECT_THAT(NotesAfterStep(), ElementsAre("d: start", "d: start", "d: update", "d: disabled", "d: disabled",
                                              "d: destroyed", "d: destroyed"));
}

TEST_F(SceneTest, ADeepTreeEndsQuickly) {
    LifeRecorder *last = Add("root");
    SceneObject *root = last->Host();
    // If ending an object walked each child's tree twice, the work would double with each level,
    // and 60 levels would take about 2^60 visits and never finish.
    for (int i = 0; i < 60; ++i)
        last = Add("child", last);
    DestroyImmediate(root);
    EXPECT_EQ(std::ranges::count(Notes(), "child: destroyed"), 60);
}

TEST_F(SceneTest, ComponentsEndAloneAndObjectsAfterADelay) {
    LifeRecorder *recorder = Add("object");
    SceneObject *object = recorder->Host();
    Notes();
    Destroy(recorder);
    // Asking twice has no further effect: disabled and destroyed are noted once.
    Destroy(recorder);
    Destroy(object, 1);
    EXPECT_THAT(NotesAfterStep(), ElementsAre("object: start", "object: update", "object: late", "object: disabled",
                                              "object: destroyed"));
    const Ref<SceneObject> reference = object;
    EXPECT_EQ(object->GetComponent<LifeRecorder>(), nullptr);
    // One frame has passed, and 58 more make 59 of the 60 frames in one second. The object must
    // still exist now and be gone after the next.
    Step(58);
    EXPECT_TRUE(reference);
    Step();
    EXPECT_FALSE(reference);
    // A reference whose object has already ended may be passed as well.
    Destroy(reference);
}

TEST_F(SceneTest, ComponentsAreFoundByClassBaseAndInterface) {
    SceneObject *top = SceneObject::New("top");
    SceneObject *middle = SceneObject::New("middle", top->GetTransform());
    SceneObject *low = SceneObject::New("low", middle->GetTransform());
    SceneObject *last = SceneObject::New("last", top->GetTransform());
    Base *onTop = top->AddComponent<Base>();
    Derived *onLow = low->AddComponent<Derived>();
    Derived *onLast = last->AddComponent<Derived>();

    EXPECT_EQ(low->GetComponent<Base>(), onLow);
    EXPECT_EQ(low->GetComponent<INamed>(), onLow);
    EXPECT_EQ(middle->GetComponent<Base>(), nullptr);
    EXPECT_EQ(middle->GetComponentInParent<Base>(), onTop);
    // The search goes down one branch before the next, so low, two levels down, comes before last.
    // The list below also shows that the object's own components count.
    EXPECT_EQ(onTop->GetComponentInChildren<Derived>(), onLow);
    EXPECT_THAT(top->GetComponentsInChildren<Base>(), ElementsAre(onTop, onLow, onLast));
    EXPECT_EQ(top->GetOrAddComponent<Base>(), onTop);

    // Low is itself still active but lies below an inactive object, so it is left out unless the
    // search is told to include inactive ones.
    middle->SetActive(false);
    EXPECT_EQ(top->GetComponentInChildren<Derived>(), onLast);
    EXPECT_EQ(top->GetComponentInChildren<Derived>(true), onLow);
    EXPECT_EQ(SceneObject::Find("top/last"), last);
    // Low is neither at the root nor active in the tree at this point, and its bare name does not
    // find it.
    EXPECT_EQ(SceneObject::Find("low"), nullptr);
}

TEST_F(SceneTest, TransformsKeepTheirPlacementInTheWorldOrBelowTheirParent) {
    Transform *parent = SceneObject::New("parent")->GetTransform();
    Transform *child = SceneObject::New("child")->GetTransform();
    parent->SetPosition({10, 0, 0});
    parent->SetEulerAngles({0, 0, 90});
    parent->SetLocalScale({2, 2, 2});
    child->SetPosition({10, 4, 0});
    child->SetLocalScale({1, -1, 1});

    child->SetParent(parent);
    // The child lies (0, 4, 0) away from the parent. Turned back by 90 degrees that is (4, 0, 0),
    // and divided by the scale of 2 it is (2, 0, 0).
    EXPECT_EQ(child->LocalPosition(), Vector3(2, 0, 0));
    EXPECT_EQ(child->Position(), Vector3(10, 4, 0));
    EXPECT_EQ(child->Rotation(), Quaternion::Identity);

    // The child's own values stay as they are when the parent moves, but its place in the world
    // does not, so its counter must change too.
    const uint32_t before = child->Changes();
    parent->SetPosition(Vector3::Zero);
    EXPECT_NE(child->Changes(), before);
    EXPECT_EQ(child->Position(), Vector3(0, 4, 0));
    child->SetParent(nullptr);
    EXPECT_EQ(child->LocalPosition(), Vector3(0, 4, 0));
    // The mirrored scale must come back unharmed after the way through a turned and scaled parent.
    EXPECT_EQ(child->LocalScale(), Vector3(1, -1, 1));
    // With false the local values stay and the place in the world changes: (0, 4, 0) doubled is
    // (0, 8, 0), and turned by 90 degrees it is (-8, 0, 0).
    child->SetParent(parent, false);
    EXPECT_EQ(child->Position(), Vector3(-8, 0, 0));

    // The child already lies below the parent, so this would close a circle.
    EXPECT_THROW(parent->SetParent(child), InvalidOperationError);
    Transform *other = SceneObject::New("other", parent)->GetTransform();
    other->SetAsFirstSibling();
    EXPECT_THAT(parent->Children(), ElementsAre(other, child));
    child->SetSiblingIndex(0);
    EXPECT_EQ(other->SiblingIndex(), 1);
}

TEST_F(SceneTest, ObjectsFollowTheActivityOfANewParent) {
    LifeRecorder *parent = Add("parent"), *child = Add("child");
    parent->Host()->SetActive(false);
    Notes();
    child->GetTransform()->SetParent(parent->GetTransform());
    EXPECT_FALSE(child->Host()->IsActiveInHierarchy());
    // Its own active flag was never changed, so leaving the inactive parent is enough to enable it
    // again.
    child->GetTransform()->SetParent(nullptr);
    EXPECT_THAT(Notes(), ElementsAre("child: disabled", "child: enabled"));
}

TEST_F(SceneTest, StartingResumesAndQuittingPausesFirst) {
    Add("object")->notesPauses = true;
    Notes();
    EXPECT_THAT(NotesAfterStep(), ElementsAre("object: resume", "object: start", "object: update", "object: late"));
    Stage::Current().SetPaused(true);
    Stage::Current().SetPaused(false);
    // Runs all the last hooks inside the call, without another frame. The pause comes first
    // although the game had just resumed.
    Stage::Current().Quit();
    EXPECT_THAT(Notes(), ElementsAre("object: pause", "object: resume", "object: pause", "object: quit",
                                     "object: disabled", "object: destroyed"));
}

TEST_F(SceneTest, ASceneMadeAtRunTimeEndsAlone) {
    Stage &stage = Stage::Current();
    const Ref<Scene> board = stage.CreateScene("board");
    LifeRecorder *piece = Add("piece"), *other = Add("other");
    stage.MoveToScene(piece->Host(), board.Get());
    // When the piece is destroyed, it unloads its own scene.
    piece->plans["destroyed"] = [&] { stage.UnloadScene(board.Get()); };
    Destroy(piece->Host());
    // Made after the Destroy call and never destroyed by name, so only the end of the scene can
    // account for its last note.
    Add("late");
    stage.MoveToScene(SceneObject::Find("late"), board.Get());
    Notes();
    EXPECT_THAT(NotesAfterStep(), testing::IsSupersetOf({"piece: destroyed", "late: destroyed"}));
    EXPECT_FALSE(board);
    EXPECT_TRUE(other->IsActiveAndEnabled());
    EXPECT_THROW(stage.UnloadScene(stage.ActiveScene()), InvalidOperationError);
}

TEST_F(SceneTest, LastHooksMayMoveObjectsOutOfAnEndingScene) {
    Scene *scene = Stage::Current().CreateScene("level");
    LifeRecorder *parent = Add("parent"), *child = Add("child", parent), *kept = Add("kept");
    for (const LifeRecorder *root : {parent, kept})
        Stage::Current().MoveToScene(root->Host(), scene);
    // Children are disabled first, so the child has already had its hook when it is moved out, and
    // it takes no part in later frames. The other root lives on after the call.
    parent->plans["disabled"] = [&] {
        child->GetTransform()->SetParent(nullptr);
        kept->Host()->SurviveSceneLoads();
    };
    Stage::Current().UnloadScene(scene);
    Step();
    Notes();
    EXPECT_THAT(NotesAfterStep(), ElementsAre("kept: update", "kept: late"));
}

TEST_F(SceneTest, LoadingASceneKeepsOnlySurvivors) {
    const std::filesystem::path folder = std::filesystem::path(testing::TempDir()) / "SceneTests";
    std::filesystem::create_directories(folder / "scenes");
    // The stream is a temporary that closes at the end of the statement, so the file is complete
    // before a scene is loaded from it.
    std::ofstream(folder / "scenes/Map.json")
        << R"({"type": "Scene", "objects": [{"name": "Camera"}, {"name": "Island"}]})";
    ContentLoader::SetFolder(folder);

    LifeRecorder *survivor = Add("survivor"), *child = Add("child", survivor);
    // Held as a Ref because the object ends during the test, and a plain pointer could not be
    // asked about that.
    const Ref<LifeRecorder> other = Add("other");
    child->Host()->SurviveSceneLoads();
    Notes();
    Stage::Current().SetSceneOrder({"Missing", "Map"});
    // This name has no file in the folder. The failed load reports one error and leaves the
    // present objects alone.
    Stage::Current().LoadScene(0);
    Step();
    EXPECT_EQ(TakeErrors().size(), 1u);
    EXPECT_TRUE(other);

    Stage::Current().LoadScene(1);
    StepSeconds(1);
    EXPECT_FALSE(other);
    EXPECT_TRUE(child->IsActiveAndEnabled());
    EXPECT_EQ(Stage::Current().ActiveScene()->Name(), "Map");
    EXPECT_TRUE(SceneObject::Find("Camera") && SceneObject::Find("Island"));
    StepSeconds(1);
    EXPECT_EQ(FrameTime::SinceSceneLoad(), 1);
    std::filesystem::remove_all(folder);
}
