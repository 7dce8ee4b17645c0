/*
 * Checks the panel that explains, at the end of the class, what the collected tickets are for: a
 * draw if there is one, otherwise a bundle. The test hands a fake recipe to Setup, expects the
 * right object to be on after Bind, and expects the texts once the popup raises its event. The
 * values come from the main quest, which the panel reaches through the recipe.
 */
#include "Engine/UI/PieceFixture.h"
#include "Game/EventKit/FakeEvents.h"
#include "Game/KeysAsTexts.h"

#include "Game/LiveEvents/PastryClass/PastryClassPanels.h"

#include "Foundation/Describe.h"

namespace Tarrowby {
namespace {

using Norvex::PieceTest;

// As a virtual base, IQuestModel is shared with other bases that inherit it virtually, so the
// overrides here serve them too.
struct FakeQuestModel : FakeEventModel, Target, virtual Norvex::IQuestModel {
    Dictionary ConfigTree() const override { return nullptr; }
    Dictionary Config() const override { return nullptr; }
    Dictionary StateObject() const override { return nullptr; }
    std::vector<std::string> SubQuestIds() const override { return {}; }
    FAKE_PROPERTY(Norvex::QuestModelState, State)
    FAKE_PROPERTY(float, Progress)
    FAKE_PROPERTY(bool, PreviouslyCompleted)
    FAKE_PROPERTY(bool, PreviouslyExpired)
};
struct FakePastryClass final : FakeQuestModel, IPastryClassEventQuestModel {
    FAKE_PROPERTY(bool, SweepstakesActive)
    FAKE_PROPERTY(int32_t, MilestoneRewardCurrency)
};
struct FakeRecipe final : FakeQuestModel, IPastryClassRecipeQuestModel, IBaseQuestModel {
    // Nothing is stored: reading gives back the caller's default, and SetStateData drops what it
    // is given.
    Value GetStateData(std::string_view, const Value &otherwise) const override { return otherwise; }
    void SetStateData(std::string_view, const Value &) override {}
    // The main quest is a member of the recipe and lives exactly as long. The test sets its values
    // directly.
    Norvex::IQuestModel *MainQuest() override { return &main; }
    FakePastryClass main;
};
struct FakePastryClassPopup final : Component, IPastryClassPopup {
    using IPastryClassPopup::RaiseShowInfoEnd;
    static void Describe(TypeDescription<FakePastryClassPopup> type) {
        type.Base<Component>().Interface<IPastryClassPopup>();
    }
};
DESCRIBED_TYPE(FakePastryClassPopup, "Tarrowby.FakePastryClassPopup")

TEST_F(PieceTest, TheEndOfTheClassSaysWhatTheTicketsAreFor) {
    // The texts become the key with its arguments, as in "draw(12)", so the checks see both which
    // key was used and which number went in.
    Norvex::Services::Container().BindInstance<Norvex::ITranslationService>(std::make_shared<KeysAsTexts>());
    FakeRecipe recipe;
    recipe.main.theMilestoneRewardCurrency = 12;
    for (const bool hasDraw : {true, false}) {
        recipe.main.theSweepstakesActive = hasDraw;
        // The "." points mainPopup at the object itself, where the fake popup sits beside the
        // panel. A new tree is made for each pass, so nothing is left over from the one before.
        auto &end =
            Make<PastryClassInfoEndText>(R"({"components": {"FakePastryClassPopup": {}, "PastryClassInfoEndText": {
            "mainPopup": ".", "sweepsObj": "Draw", "bundleObj": "Bundle",
            "sweepsText": {"TranslationKey": "draw", "LabelText": "Draw"},
            "bundleText": {"TranslationKey": "bundle", "LabelText": "Bundle"}}},
            "children": [{"name": "Draw", "components": {"Label": {}}}, {"name": "Bundle", "components": {"Label": {}}}]})");
        end.Setup(&recipe);
        end.Bind();
        EXPECT_EQ(IsOn("Draw"), hasDraw);
        EXPECT_EQ(IsOn("Bundle"), !hasDraw);
        end.GetComponent<FakePastryClassPopup>()->RaiseShowInfoEnd();
        // Both labels get their text, the one that is switched off included.
        EXPECT_EQ(Part<Label>("Draw").Text(), "draw(12)");
        EXPECT_EQ(Part<Label>("Bundle").Text(), "bundle(12)");
    }
}

}
}
