/*
 * Checks two parts of event popups: a letter of a puzzle's word, and the text at the end of a
 * class that speaks of a draw or a bundle. Each piece is made from JSON, gets its fake model
 * through Setup and is then bound. After that the test plays the popup's role, by calling
 * OnShowComplete or by raising the end of the information, and compares what the piece shows
 * before and after.
 */
#include "Engine/UI/PieceFixture.h"
#include "Game/EventKit/FakeEvents.h"
#include "Game/KeysAsTexts.h"

#include "Game/LiveEvents/PastryClass/PastryClassPanels.h"
#include "Game/LiveEvents/ZozivAdUvuvire/ZozivAdUvuvireLetter.h"

#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Hostside/Animation/ClipPlayer.h"

namespace Tarrowby {
namespace {

struct PuzzlePartsTest : Norvex::PieceTest {
    // Texts come out as their key with the arguments in brackets, so the key "draw" with 12 reads
    // "draw(12)".
    PuzzlePartsTest() {
        Norvex::Services::Container().BindInstance<Norvex::ITranslationService>(std::make_shared<KeysAsTexts>());
    }
};

struct FakePuzzle final : FakeEventModel, Target, IZozivAdUvuvireSubQuestModel {
    bool ShouldShowPopup() override { return true; }
    // In UTF-8, the first letter takes two bytes, so the word has six letters but seven bytes.
    // Counting bytes would give half a letter at index 0 and "R" at index 6, where the test
    // expects nothing.
    std::string Word() const override { return "ÉCLAIR"; }
    // The letter to reveal counts as visible too, so a piece has to compare its index with
    // RevealCharacterIndex to know whether it turns over or is open from the start. The test
    // leaves that index at 0.
    bool IsCharacterVisible(int32_t index) const override { return index == 1 || index == theRevealCharacterIndex; }
    FAKE_PROPERTY(int32_t, RevealCharacterIndex)
};

TEST_F(PuzzlePartsTest, LettersAreOpenOrTurnOverOnceThePopupIsThere) {
    FakePuzzle puzzle;
    const struct {
        // These are the letter to reveal, an open one, one that is still hidden, and an index past
        // the end, whose object is switched off.
        int32_t index;
        std::string_view text, atFirst, inTheEnd;
    } cases[] = {{0, "É", "", "reveal"}, {1, "C", "opened", "opened"}, {2, "L", "", ""}, {6, "", "", ""}};
    for (const auto &[index, text, atFirst, inTheEnd] : cases) {
        auto &letter = Make<ZozivAdUvuvireLetter>(
            Format(R"({{"components": {{"Label": {{}}, "ClipPlayer": {{"clips": ["#opened", "#reveal"],
                "playsAutomatically": false}}, "ZozivAdUvuvireLetter": {{"letterText": ".", "animationComponent": ".",
                "openedClip": "opened", "revealClip": "reveal", "index": {0}}} }} }})",
                   index),
            R"("#opened": {"type": "AnimationClip", "length": 9}, "#reveal": {"type": "AnimationClip", "length": 9})");
        // The clips do not start by themselves, so a playing clip was started by the letter. With
        // their length of 9 they are still running when they are checked.
        const auto playing = [&] {
            const ClipPlayer *clips = letter.GetComponent<ClipPlayer>();
            return std::string(clips->IsPlaying("opened") ? "opened" : clips->IsPlaying("reveal") ? "reveal" : "");
        };
        letter.Setup(&puzzle);
        letter.Bind();
        EXPECT_EQ(letter.Host()->IsActiveSelf(), !text.empty()) << index;
        EXPECT_EQ(letter.GetComponent<Label>()->Text(), text);
        EXPECT_EQ(playing(), atFirst);
        letter.OnShowComplete();
        EXPECT_EQ(playing(), inTheEnd);
    }
}

// IQuestModel is a virtual base so that it can be shared with the quest interfaces of the derived
// fakes. FakeRecipe converts its main quest to it, which needs this base to be unambiguous.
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
// The piece is given the recipe, while the draw and the amount are set on the main quest. It has
// to go through MainQuest() to reach them.
struct FakeRecipe final : FakeQuestModel, IPastryClassRecipeQuestModel {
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

TEST_F(PuzzlePartsTest, TheEndOfTheClassSaysWhatTheTicketsAreFor) {
    FakeRecipe recipe;
    recipe.main.theMilestoneRewardCurrency = 12;
    for (const bool hasDraw : {true, false}) {
        recipe.main.theSweepstakesActive = hasDraw;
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
        // Bind has already decided which of the two objects is on. This event fills in both texts,
        // including the one that is off.
        end.GetComponent<FakePastryClassPopup>()->RaiseShowInfoEnd();
        EXPECT_EQ(Part<Label>("Draw").Text(), "draw(12)");
        EXPECT_EQ(Part<Label>("Bundle").Text(), "bundle(12)");
    }
}

}
}
