/*
 * Checks the letters of the puzzle popup and the ticket reward of the same event. The fake puzzle
 * supplies the word and says which characters are visible. Each letter is built from JSON, set up,
 * bound and then told that the popup is shown, and the playing clip is read before and after that.
 * The ticket test needs no piece and applies a named reward to task objects.
 */
#include "Engine/EngineFixture.h"
#include "Engine/Rewards/RewardsFixture.h"
#include "Engine/UI/PieceFixture.h"
#include "Game/EventKit/FakeEvents.h"
#include "Game/KeysAsTexts.h"

#include "Game/LiveEvents/IcingLetters/IZozivAdUvuvireModels.h"
#include "Game/LiveEvents/IcingLetters/ZozivAdUvuvireLetter.h"

#include "Foundation/Format.h"
#include "Hostside/Animation/ClipPlayer.h"

namespace Tarrowby {
namespace {

using Norvex::EngineTest, Norvex::PieceTest;

struct FakePuzzle final : FakeEventModel, Target, IZozivAdUvuvireSubQuestModel {
    bool ShouldShowPopup() override { return true; }
    std::string Word() const override { return "ÉCLAIR"; }
    // The reveal character counts as visible too, so a letter can't go by this answer alone: it
    // must also compare its index with the reveal index to know that it has to wait.
    bool IsCharacterVisible(int32_t index) const override { return index == 1 || index == theRevealCharacterIndex; }
    FAKE_PROPERTY(int32_t, RevealCharacterIndex)
};

TEST_F(PieceTest, LettersAreOpenOrTurnOverOnceThePopupIsThere) {
    FakePuzzle puzzle;
    // É takes two bytes in UTF-8, so index 1 gives C only if the word is counted in characters.
    // Index 6 is one past the six letters and hides the piece.
    const struct {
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

struct TicketTask : Norvex::TestSource, IZauTicketHolder {
    int32_t ZauTickets() const override { return tickets; }
    void SetZauTickets(int32_t count) override { tickets = count; }
    int32_t tickets = 0;
};

TEST_F(EngineTest, TicketsGoToTheLastTaskWhileItLives) {
    Norvex::TestRewards rewards;
    const auto task = std::make_unique<TicketTask>();
    rewards.AddNamed("Tarrowby.ZozivAdUvuvireTicketReward", "Tickets");
    rewards->Apply("Tickets", 1, task.get());
    rewards->Apply({"Tickets", 2}, nullptr);
    // The temporary task dies at the end of this statement, so the 8 below finds no last task and
    // doesn't fall back to the first one, which keeps 1 + 2 = 3.
    rewards->Apply("Tickets", 4, std::make_unique<TicketTask>().get());
    rewards->Apply("Tickets", 8, nullptr);
    EXPECT_EQ(task->tickets, 3);
}

}
}
