/*
 * Tests what debug tools are built from: form rows that read and write a service, the life of a
 * tool from its first build to the end of its visits, and the tree of pages made from section
 * paths. The row tests bind an Oven in the service container before they build rows for it. The
 * last test builds, rebuilds and destroys each tool type that can be created.
 */
#include "Game/Debug/DebugMenuPage.h"
#include "Game/Debug/DebugPage.h"
#include "Hostside/StageFixture.h"

#include "Hostside/Canvas/Toggle.h"

namespace Tarrowby {
namespace {

using Norvex::Services;
using testing::ElementsAre;

// A service with a rule of its own: it refuses more than 100 cakes, which a row can't know and
// learns from the false that SetCakes returns.
struct Oven {
    int32_t cakes = 12;
    bool isHot = false;
    bool SetCakes(int32_t number) {
        if (number > 100)
            return false;
        cakes = number;
        return true;
    }
};

struct DebugToolsTest : StageTest {
    TextField &Field(std::string_view name) const { return *Find(name)->GetComponent<TextField>(); }
    SceneObject *Find(std::string_view name) const {
        for (const Transform *child : root.GetComponentsInChildren<Transform>(true))
            if (child->Name() == name)
                return child->Host();
        throw Error("There is no " + std::string(name));
    }
    // Enters the text, and leaves the field. Returns the text that the field has then.
    std::string Type(std::string_view name, std::string_view text) const {
        Field(name).SetTextWithoutNotify(text);
        Field(name).EndEdit();
        return Field(name).Text();
    }

    SceneObject &root = *SceneObject::New<RectTransform>("Page");
    // Made from root, so it has to be declared after it: members are initialised in the order of
    // their declaration.
    const DebugForm page = DebugForm::On(root);
};

TEST_F(DebugToolsTest, AFieldTakesWhatFitsAndPutsBackTheRest) {
    const auto oven = std::make_shared<Oven>();
    Services::Container().BindInstance(oven);
    const auto baking = page.First<Oven>();
    // The limit of 2 isn't a greatest value, as 15 is taken below. It bounds the typed text.
    baking.Number("Cakes", &Oven::cakes, &Oven::SetCakes, {.name = "cakes", .from = 0, .limit = 2});
    baking.Number("More", &Oven::cakes, &Oven::SetCakes,
                  {.name = "more", .from = 0, .refreshes = {"cakes"}, .step = 1});
    EXPECT_EQ(Type("cakes", "15"), "15");
    EXPECT_EQ(oven->cakes, 15);
    // No number, no text at all, and a number below from: each time the field goes back to 15, the
    // last value taken.
    for (const char *refused : {"abc", "", "-1"})
        EXPECT_EQ(Type("cakes", refused), "15") << refused;
    // This row was built when the oven had 12 cakes, and the row above doesn't name it in
    // refreshes. So it still shows 12 while the oven has 15, and that old text comes back when
    // SetCakes refuses 101.
    EXPECT_EQ(Type("more", "101"), "12") << "the oven refuses it, and nothing said that the row is read again";
    EXPECT_EQ(oven->cakes, 15);
    // Only the second row has a step, so there is one "+" to find. The step starts from the oven's
    // 15, not from the 12 on show, and gives 16. The first row shows 16 too because refreshes
    // names it.
    Find("+")->GetComponent<Button>()->Click();
    EXPECT_EQ(Field("more").Text(), "16");
    EXPECT_EQ(Field("cakes").Text(), "16");
    // Written past the rows, so they show it only after a refresh.
    oven->cakes = 12345;
    page.Refresh();
    EXPECT_EQ(Field("cakes").Text(), "12345") << "only what is typed has a limit";
}

TEST_F(DebugToolsTest, WithoutItsFeatureARowDoesNothing) {
    Services::Container().BindInstance(std::make_shared<Oven>());
    const auto baking = page.First<Oven>("There is no oven.");
    baking.Number("Cakes", &Oven::cakes, &Oven::SetCakes, {.name = "cakes"});
    baking.Switch("Hot", &Oven::isHot, [](Oven &oven, bool is) { oven.isHot = is; }, {.name = "hot"});
    int presses = 0;
    baking.Button("Bake", [&presses](Oven &) { ++presses; }, {.name = "bake"});
    // The rows are already built when the oven goes, so each of them has to notice at the moment
    // of use that it is gone.
    Services::Container().ResetServicesContainer();
    Type("cakes", "3");
    Find("hot")->GetComponent<Toggle>()->SetOn(true);
    Find("bake")->GetComponent<Button>()->Click();
    EXPECT_EQ(presses, 0);
    page.Refresh();
    // A refresh without the oven empties the field and locks it, so no old number is left to be
    // taken for a real one.
    EXPECT_EQ(Field("cakes").Text(), "");
    EXPECT_FALSE(Field("cakes").IsInteractable());
    // A form begun without an oven puts its message at the end of the page, in place of the text
    // "Baking".
    page.First<Oven>("There is no oven.").Text("Baking");
    EXPECT_EQ(root.GetTransform()->Children().back()->GetComponentInChildren<Label>()->Text(), "There is no oven.");
}

// The tool below listens to its signal.
struct Bell {
    Signal<Bell> Rung;
    void Ring() { Rung.Raise(); }
};
struct ListeningTool final : AbstractDebugMenuWidget {
    void BindOrGenerateUI(DebugForm &page) override {
        // The bell outlives the single builds, so the listener is tied to the page's root. If it
        // stayed after a rebuild, one ring would be heard twice.
        bell->Rung.Add({page.Root(), [this] { ++heard; }});
        page.RunEveryUpdateUntilClosed([this] { ++frames; });
        page.Button("Again", {.then = AfterEdit::Rebuild});
        page.Button("Leave", {.then = AfterEdit::Close});
    }
    void OnDebugMenuClosed() override { ++closings; }

    std::shared_ptr<Bell> bell = std::make_shared<Bell>();
    int heard = 0, frames = 0, closings = 0;
};

TEST_F(DebugToolsTest, EachBuildListensAloneAndUntilItsEnd) {
    const auto tool = CreateAsset<ListeningTool>();
    tool->EndVisits();
    EXPECT_EQ(tool->closings, 0) << "nobody has seen it";
    bool isClosed = false;
    tool->GetRootVisualElement(*root.GetTransform(), [&] { isClosed = true; });
    // From here on the tool has been built twice. One step and one ring must still count as 1
    // each, which shows that the first build no longer runs or listens.
    Find("Again")->GetComponent<Button>()->Click();
    Step();
    tool->bell->Ring();
    EXPECT_EQ(tool->heard, 1);
    EXPECT_EQ(tool->frames, 1);
    Find("Leave")->GetComponent<Button>()->Click();
    EXPECT_TRUE(isClosed);
    DestroyImmediate(tool->Root());
    // The second call finds no visit left to end, so closings stays at 1.
    tool->EndVisits();
    tool->EndVisits();
    Step();
    tool->bell->Ring();
    EXPECT_EQ(tool->heard, 1);
    EXPECT_EQ(tool->frames, 1);
    EXPECT_EQ(tool->closings, 1);
    EXPECT_TRUE(tool->bell->Rung.IsEmpty());
}

TEST_F(DebugToolsTest, PagesStandWhereTheirPathsSay) {
    // The pages get references to the tools, so the tools are declared first and are destroyed
    // last.
    std::vector<Owned<ListeningTool>> tools;
    DebugMenuPage first("root");
    // "Gem" joins "gem" despite its capital, and the first spelling stays. "Root" and the blank
    // path add no page, so their two tools stand on the first page itself. The doubled "Quest"
    // counts once, while the gap in "UI//Popups" makes a page with an empty name. Titles are split
    // into words: "BingoV2" becomes "Bingo V2".
    for (const char *path : {"gem/Keno", "Gem/BingoV2", "Root", "Quest/Quest/PiggyBank", "UI//Popups", "  "}) {
        tools.push_back(CreateAsset<ListeningTool>());
        tools.back()->Section = path;
        first.AddWidget(*tools.back());
    }
    const auto titles = [](const DebugMenuPage &of) {
        std::vector<std::string> found;
        for (const auto &below : of.Pages)
            found.push_back(below->DisplayName);
        return found;
    };
    EXPECT_THAT(titles(first), ElementsAre("gem", "Quest", "UI"));
    EXPECT_EQ(first.Widgets.size(), 2u);
    EXPECT_THAT(titles(*first.Pages[0]), ElementsAre("Keno", "Bingo V2"));
    EXPECT_THAT(titles(*first.Pages[1]), ElementsAre("Piggy Bank"));
    EXPECT_THAT(titles(*first.Pages[2]), ElementsAre(""));
    EXPECT_THAT(titles(*first.Pages[2]->Pages[0]), ElementsAre("Popups"));
}

TEST_F(DebugToolsTest, EveryToolCanBeBuiltTwiceWithNothingThere) {
    // Tools are found by their base type, so a new one is tested without being listed here.
    for (const Foundation::Type *type :
         Foundation::Type::AllDerivedFrom(Foundation::Type::Of<AbstractDebugMenuWidget>())) {
        if (!type->CanCreate())
            continue;
        SCOPED_TRACE(type->FullName());
        const Owned<AbstractDebugMenuWidget> tool(type->New<AbstractDebugMenuWidget>());
        tool->GetRootVisualElement(*root.GetTransform(), {});
        Step();
        tool->Rebuild();
        Step();
        DestroyImmediate(tool->Root());
        tool->EndVisits();
        EXPECT_THAT(TakeErrors(), testing::IsEmpty());
    }
}

}
}
