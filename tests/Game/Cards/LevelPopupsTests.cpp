/*
 * Plays levels to a win, a loss or a quit and checks what the popups show and where their answers
 * lead. The fixture's helpers drive the game: Play starts a level, an event or a call ends it,
 * Await hands over the popup that comes up, and Answer accepts it unless it is given false. The
 * static helpers read a popup through paths in its tree of transforms. A popup pointer is good for
 * the popup it was awaited for, so it is fetched again after an Answer.
 */
#include "Game/Events/LevelFlowEvents.h"
#include "Game/GameFixture.h"

#include "Engine/Sound/SoundGroup.h"
#include "Foundation/Format.h"
#include "Hostside/Text/Label.h"

using namespace Tarrowby;
using Norvex::Services;
using testing::ElementsAre;

namespace {

struct LevelPopupsTest : GameTest {
    // The path is tried from each transform under the popup in turn, so it may begin at any depth
    // and need not name the popup's root. The first match wins, and null means that no transform
    // has such a part.
    static const Transform *Part(const Norvex::AbstractPopup *popup, const std::string &path) {
        for (const Transform *level : popup->GetComponentsInChildren<Transform>(true)) {
            if (const Transform *part = level->Find(path))
                return part;
        }
        return nullptr;
    }
    // The path has to exist and end at a transform with a Label, because neither lookup is checked
    // before it is used.
    static std::string TextOf(const Norvex::AbstractPopup *popup, const std::string &path) {
        return Part(popup, path)->GetComponent<Label>()->Text();
    }
    // The numbers of the goals that a card shows, or "done".
    static std::vector<std::string> GoalsOf(const Norvex::AbstractPopup *popup) {
        std::vector<std::string> goals;
        for (const Transform *count : Part(popup, "Order")->GetComponentsInChildren<Transform>()) {
            if (count->Name() == "Count" || count->Name() == "Check")
                goals.push_back(count->Name() == "Count" ? count->GetComponent<Label>()->Text() : "done");
        }
        return goals;
    }
    void Win(int32_t stars) {
        WinLevelWithStars event;
        event.Stars = stars;
        Services::Event()->Dispatch(event);
    }
    int32_t Level() { return Norvex::ServiceRef<ILevelDataPayload>()->CurrentLevel(); }
};

TEST_F(LevelPopupsTest, AWinShowsItsStarsOneAfterAnotherAndLeadsToTheNextLevel) {
    Play();
    Win(2);
    const Norvex::AbstractPopup *popup = Await(CanvasViewType::WIN_LEVEL);
    // A star counts as shown when its On object is active and its picture has grown past 0.9 of
    // full size, so one that is still growing reads as a dot.
    const auto stars = [&] {
        std::string sizes;
        for (const char *star : {"1", "2", "3"}) {
            const Transform *on = Part(popup, std::string("Result/Stars/Star ") + star + "/On");
            sizes += on->Host()->IsActiveSelf() && on->Find("Picture")->LocalScale().x > 0.9f ? '*' : '.';
        }
        return sizes;
    };
    EXPECT_EQ(stars(), "...");
    // The stars come at different times: one after 40 steps, two after 100. The third stays dark
    // because the level was won with two.
    Step(40);
    EXPECT_EQ(stars(), "*..");
    Step(60);
    EXPECT_EQ(stars(), "**.");
    const std::string score = Format("{0:N0}", Score().GetValue());
    EXPECT_EQ(TextOf(popup, "Result/Score"), score + " points");
    EXPECT_EQ(TextOf(popup, "Result/Best"), "Your best: " + score);

    Answer(CanvasViewType::WIN_LEVEL);
    popup = Await(CanvasViewType::PRE_LEVEL);
    EXPECT_EQ(TextOf(popup, "Title"), "Level 2");
    EXPECT_EQ(TextOf(popup, "Accept/Face/Caption"), "Play");
    Answer(CanvasViewType::PRE_LEVEL);
    StepUntilReady();
    EXPECT_EQ(Level(), 2);
}

TEST_F(LevelPopupsTest, ALossShowsWhatIsMissingAndOffersTheLevelAgain) {
    Player().SetUnlockedLevel(12);
    Play();
    // The reference is needed, since the counts written below must reach the running simulator.
    auto &goals = Board().GetSimulator().GetBlockGoalSet()->Goals();
    // The original counts are kept as text before they are overwritten, because the popup for the
    // next try must show them again instead of "7" and "done".
    const std::array wanted{ToText(goals[0].count), ToText(goals[1].count)};
    goals[0].count = 7;
    goals[1].count = 0;
    Services::Event()->Dispatch<LoseLevelFlow>();
    GiveUp();
    const Norvex::AbstractPopup *popup = Await(CanvasViewType::LOSE_LEVEL);
    EXPECT_THAT(GoalsOf(popup), ElementsAre("7", "done"));
    EXPECT_THAT(TextOf(popup, "Body"), testing::HasSubstr("cookies"));
    Step(30);
    EXPECT_LT(Stage::Current().FindComponents<Norvex::MusicGroup>().front()->Volume(), 0.5f) << "for the jingle";

    Answer(CanvasViewType::LOSE_LEVEL);
    popup = Await(CanvasViewType::PRE_LEVEL);
    EXPECT_EQ(TextOf(popup, "Title"), "Level 12");
    EXPECT_EQ(TextOf(popup, "Accept/Face/Caption"), "Try again");
    EXPECT_THAT(GoalsOf(popup), testing::ElementsAreArray(wanted));
    Answer(CanvasViewType::PRE_LEVEL);
    StepUntilReady();
    EXPECT_EQ(Level(), 12);
}

TEST_F(LevelPopupsTest, ARunningLevelIsLeftOnlyWhenThePlayerSaysSo) {
    Play();
    const int32_t moves = Moves().GetValue();
    Flow().QuitLevel();
    Await(CanvasViewType::QUIT_LEVEL_V2);
    EXPECT_EQ(State(), MatchGame::InputState::DISABLED);
    // False declines the question, so the same level goes on with its moves untouched.
    Answer(CanvasViewType::QUIT_LEVEL_V2, false);
    StepUntilReady();
    EXPECT_EQ(Moves().GetValue(), moves);
    Leave();
    EXPECT_EQ(Levels().GetBoardController(), nullptr);
}

TEST_F(LevelPopupsTest, WhateverIsClosedThePlayerCanPlayOn) {
    // Closing must lead back to the map, because the next Play starts from there.
    const auto close = [this](CanvasViewType::Id type) {
        Answer(type, false);
        StepToMap();
    };
    ChooseToPlay();
    close(CanvasViewType::PRE_LEVEL);

    Play();
    Services::Event()->Dispatch<LoseLevelFlow>();
    GiveUp();
    close(CanvasViewType::LOSE_LEVEL);

    Play();
    Services::Event()->Dispatch<LoseLevelFlow>();
    GiveUp();
    Answer(CanvasViewType::LOSE_LEVEL);
    close(CanvasViewType::PRE_LEVEL);

    Play();
    Win(1);
    close(CanvasViewType::WIN_LEVEL);

    Play();
    Win(1);
    Answer(CanvasViewType::WIN_LEVEL);
    close(CanvasViewType::PRE_LEVEL);

    Play();
    // Of the levels played above two were won, which takes the player from level 1 to 3; losses
    // and closed popups change nothing.
    EXPECT_EQ(Level(), 3);
}

}
