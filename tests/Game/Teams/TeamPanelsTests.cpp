#include "Game/OnlineGameFixture.h"

#include "Game/Configuration/ClubsConfig.h"
#include "Game/Teams/ClubsBindable.h"
#include "Game/Teams/Founding/ClubCreateBindable.h"
#include "Game/Teams/Founding/ClubEnterTeamNameBindable.h"
#include "Game/Teams/Founding/ClubsEditBindable.h"
#include "Game/Teams/Founding/ClubsSetTeamIconBindable.h"
#include "Game/Teams/Info/ClubExpelBindable.h"
#include "Game/Teams/Info/ClubInfoBindable.h"
#include "Game/Teams/Info/ClubLeaveBindable.h"
#include "Game/Teams/Info/ClubsMemberInfoBindable.h"
#include "Game/Teams/Search/ClubSearchBindable.h"
#include "Game/Teams/Search/SearchClubsAction.h"
#include "Game/Teams/Settings/ClubSettingsActions.h"
#include "Game/Teams/Settings/ClubTextActions.h"
#include "Game/Teams/Settings/CreateClubAction.h"

#include "Engine/UI/Binding/BindableContainers.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Hostside/Canvas/Canvas.h"
#include "Hostside/Canvas/CanvasGroup.h"
#include "Hostside/Scene/ContentLoader.h"
#include "Hostside/Scene/Instantiate.h"
#include "Hostside/Scene/Template.h"
#include "StandIns/Backend/Clubs/Clubs.h"

namespace Tarrowby {
namespace {

using Norvex::ServiceRef;
using testing::ElementsAre;

// The teams screen on a canvas of its own, for a player without a team.
class TeamPanelsTest : public OnlineGameTest {
protected:
    // The configuration is set before the hub is loaded, so its components find teams enabled and
    // open to level 0 from the start. Initialize precedes Bind, and the 30 frames let the first
    // view and its requests settle. One test relies on the suggestions having been requested by
    // then.
    TeamPanelsTest() {
        ClubsConfig &config = *Norvex::Services::Config()->Get<ClubsConfig>();
        config.enabled = true;
        config.comingSoon = false;
        config.minLevel = 0;
        clubs->ErrorGetUserTooEarly = false;
        auto *canvas = SceneObject::New<RectTransform>("Teams test")->AddComponent<Canvas>();
        canvas->GetRectTransform()->SetSizeDelta({1080, 1500});
        hub = Instantiate(ContentLoader::Current().Load<Template>("teams/Hub")->Root(), canvas->GetTransform());
        hub->GetComponent<ClubsUserSet>()->Initialize();
        hub->GetComponent<Norvex::BindableComponentContainer>()->Bind();
        Step(30);
    }

    // The panels sit on the hub's own object, not on its children. The result is dereferenced at
    // once, so T has to be a component that the hub has.
    template <typename T>
    T &Panel() {
        return *hub->GetComponent<T>();
    }
    // Returns the first T whose object bears the last name of the path and has the other names
    // above it in the same order. Levels in between may be left out: "Create/Team name/Field" also
    // fits ".../Create/Form/Team name/Field". Without a T it finds any component, which is enough
    // to reach the object.
    template <typename T = Component>
    T &At(std::string_view path) {
        // Passing true includes inactive objects, so parts of hidden panels are found too and can
        // be checked for being hidden.
        for (T *part : hub->GetComponentsInChildren<T>(true)) {
            std::string above;
            // The path is built from the part upwards and goes on past the hub to the top of the
            // scene, so names above the hub count as well.
            for (const Transform *level = part->GetTransform(); level; level = level->Parent())
                above = "/" + level->Name() + above;
            size_t from = 0;
            bool fits = part->Name() == Split(path, '/').back();
            for (const std::string &name : Split(path, '/')) {
                // Only the start of a level's name is compared here, so "/Info" is also found in
                // "/Info panel". The last name is exact because of the comparison that fits begins
                // with.
                from = above.find("/" + name, from);
                fits = fits && from != above.npos;
                // Moves one character past the slash just found, so the next name has to match at
                // a deeper level and the same level can't serve twice.
                from += fits;
            }
            if (fits)
                return *part;
        }
        // A path that fits nothing ends the test with that path in the error, rather than handing
        // back an invalid reference.
        throw MissingKeyError(std::string(path));
    }
    // The name changes only when the animator has moved on, so frames have to be stepped between a
    // trigger and this call.
    std::string View() { return std::string(Panel<Animator>().CurrentState().name); }
    // A hidden message counts as empty, even if its label still holds the text shown last. The
    // label is "Message" or "Overlay message", depending on where the panel reports.
    std::string Toast(std::string_view label = "Message") {
        Label &toast = At<Label>("Messages/" + std::string(label) + "/Text");
        return toast.Host()->IsActiveInHierarchy() ? toast.Text() : "";
    }
    void Type(std::string_view path, std::string_view text) { At<TextField>(path).SetText(text); }
    // Counts from the start of the test and is never reset, so expectations are running totals.
    size_t Checks() { return backend.Requests("/profanity").size(); }

    // Steps at most 60 frames until the answer is there. The result is empty when the player has
    // no team, which is how the tests tell that leaving has worked.
    std::optional<ClubsSdk::Club> CurrentTeam() {
        const auto user = clubs->CurrentClubUser();
        for (int frame = 0; frame < 60 && !user->IsDone(); ++frame)
            Step();
        return user->Get(0).CurrentClub;
    }
    // Throws if there is no team, so it is only for places where the player must have one.
    ClubsSdk::Club Team() { return CurrentTeam().value(); }
    // Fills in and submits the form without judging the outcome. Callers read the view or the
    // message afterwards, because a refusal is often what they expect.
    void Found(std::string_view name) {
        Panel<ClubsBindable>().CreateTabShow();
        Type("Create/Team name/Field", name);
        Panel<ClubCreateBindable>().OnCreateClubButtonPressed();
        Step(40);
    }
    // The guests are added on the backend, each in his own name, behind the back of the client.
    // The player must have a team already, since its id is read for each guest.
    void LetJoin(std::initializer_list<std::string> players) {
        for (const std::string &player : players)
            backend.Steer<StandIns::Clubs>()->Patch(
                player, Team().Id,
                List{Dictionary{{"operation", "Add"}, {"path", "/users/" + player}, {"value", Dictionary()}}});
        // Only meant to refresh the team: the answer to any change lists the new members.
        clubs->ChangeUserLastLogin("20000");
        Step(10);
    }
    // What the player has changed of the team, such as "/name", in the order of the requests.
    std::vector<std::string> Changes() {
        std::vector<std::string> changes;
        // A request that changes several things adds one entry for each, in the order of the inner
        // list and not of its body. The quotes around the path keep "/name" from matching a longer
        // path that begins the same way.
        for (const StandIns::Request &request : backend.Requests("/clubs/v1/"))
            for (const char *path : {"/name", "/description", "/motto", "/image"})
                if (request.body.find("\"" + std::string(path) + "\"") != std::string::npos)
                    changes.emplace_back(path);
        return changes;
    }

    ServiceRef<ClubsServiceWrapper> clubs;
    // Root of the loaded hub, set by the constructor. Panel and At both start from it.
    SceneObject *hub = nullptr;
};

// Covers the refusals first, then a failed check, then the badge, and ends with a team that
// carries what was chosen.
TEST_F(TeamPanelsTest, ATeamIsFoundedOnceItsTextsAreAccepted) {
    // The counts add up over the loop: an empty or blank name is refused without asking the
    // backend, so the total stays 0 until "Soggy Buns" makes it 1.
    for (const auto &[name, checks] : {std::pair("", 0u), {"   ", 0u}, {"Soggy Buns", 1u}}) {
        Found(name);
        EXPECT_EQ(Toast(), "That name won’t do. Try another one!") << name;
        EXPECT_EQ(Checks(), checks);
        Panel<ClubsBindable>().CancelMessage();
    }
    // An answer is remembered, but a failure is not.
    Found("Soggy Buns");
    EXPECT_EQ(Checks(), 1u);
    Panel<ClubsBindable>().CancelMessage();
    // This failure hits the check of "Golden Buns". The same name is accepted further down, which
    // would not happen if the failure were kept as a refusal.
    backend.AddFault("/profanity", StandIns::Fault::Status(500));
    Found("Golden Buns");
    EXPECT_EQ(Toast(), "No connection. Please try again.");
    TakeErrors();

    // Selects an index far from the badge clicked below. It must not disturb the form, and the
    // team has to end up with the fifth badge.
    Panel<ClubsSetTeamIconBindable>().OnIconButtonSelected(99);
    At<Button>("Create/Choose badge").Click();
    Step(20);
    EXPECT_EQ(View(), "ChooseIconCreateClub");
    At<Button>("Icon/Badge 5").Click();
    Step(20);
    EXPECT_EQ(View(), "Create_Show");
    Found("Golden Buns");
    EXPECT_EQ(View(), "Chat_Show");
    const ClubsSdk::Club team = Team();
    EXPECT_EQ(team.Image, "Teams_Tex_Icon_05");
    EXPECT_EQ(team.Language, "en");
    EXPECT_EQ(Convert<int32_t>(team.Data.AsDictionary()["ml"]), 0);
}

TEST_F(TeamPanelsTest, AFormForANewTeamKnowsNothingOfTheLastOne) {
    Panel<ClubsBindable>().CreateTabShow();
    Type("Create/Team name/Field", "Golden Buns");
    Panel<ClubCreateBindable>().Bind();
    Panel<ClubsBindable>().CreateTabShow();
    // 200 characters are over the limit of 30, so the field falls back to the last text it
    // accepted. After the new Bind that has to be empty; a leftover would bring back "Golden
    // Buns".
    Type("Create/Team name/Field", std::string(200, 'x'));
    EXPECT_EQ(At<TextField>("Create/Team name/Field").Text(), "") << "In place of what is too long";
}

TEST_F(TeamPanelsTest, OnlyWhatHasChangedIsSentAndNothingBeforeAllIsAccepted) {
    Found("Golden Buns");
    Panel<ClubsBindable>().EditTeamShow();
    Step(10);
    // Whatever founding the team has sent is counted here and cut off in submit, so the
    // expectations list only what was sent from here on.
    const size_t before = Changes().size();
    // Returns all changes since before, not just those of this submission. A repeated "/name" in
    // the expectations therefore means that nothing new was sent.
    const auto submit = [&] {
        Panel<ClubsEditBindable>().OnSubmitButtonClicked();
        // The second press comes while the first is still being handled and must not send the
        // changes twice.
        Panel<ClubsEditBindable>().OnSubmitButtonClicked();
        Step(60);
        const std::vector<std::string> all = Changes();
        // The parentheses matter: with braces the vector would hold the two iterators instead of
        // the strings between them.
        return std::vector(all.begin() + ptrdiff_t(before), all.end());
    };
    EXPECT_EQ(At<TextField>("Edit team/Team name/Field").Text(), "Golden Buns");
    Type("Edit team/Team name/Field", "Silver Buns");
    Type("Edit team/Daily message/Field", "Soggy day");
    // The answer to this change brings the team's saved texts. They must not replace what the player has typed.
    clubs->ChangeUserLastLogin("20000");
    Step(10);
    EXPECT_EQ(At<TextField>("Edit team/Team name/Field").Text(), "Silver Buns");
    // The new name is fine, but it is held back because the daily message is refused. Otherwise
    // half of the form would be saved.
    EXPECT_THAT(submit(), testing::IsEmpty());
    EXPECT_EQ(Toast("Overlay message"), "That daily message won’t do. Try other words!");
    // The button has to be back, or the player could not correct the message and submit again.
    EXPECT_TRUE(At<Button>("Edit team/Accept").Host()->IsActiveSelf());

    // The refused message isn't sent later either, when the team's name is saved.
    Type("Edit team/Daily message/Field", "");
    EXPECT_THAT(submit(), ElementsAre("/name"));
    Panel<ClubsBindable>().EditTeamShow();
    Step(10);
    Type("Edit team/Daily message/Field", "Soggy day");
    // Still only the earlier "/name": the name is unchanged by now and the message is refused
    // again.
    EXPECT_THAT(submit(), ElementsAre("/name"));

    Type("Edit team/Daily message/Field", "Sunny day");
    // The daily message travels as "/motto". It is the only addition, since the name was saved
    // before.
    EXPECT_THAT(submit(), ElementsAre("/name", "/motto"));
    EXPECT_EQ(View(), "Info_Show");
    EXPECT_EQ(Team().Name, "Silver Buns");
    EXPECT_EQ(Team().Motto, "Sunny day");

    Panel<ClubsBindable>().EditTeamShow();
    Step(10);
    // With nothing changed there is nothing to send, yet the form still closes and leads back to
    // the team.
    EXPECT_THAT(submit(), ElementsAre("/name", "/motto"));
    EXPECT_EQ(View(), "Info_Show");
}

TEST_F(TeamPanelsTest, ALeaderExpelsAMemberHandsOverAndLeaves) {
    Found("Golden Buns");
    LetJoin({"guest-1", "guest-2"});
    Panel<ClubInfoBindable>().OnInfoTabClicked();
    Step(20);
    // The player and the two guests make three.
    EXPECT_EQ(At<Label>("Info/Size/Fact").Text(), "3/50");
    EXPECT_TRUE(At<Button>("Info/Edit").Host()->IsActiveSelf());

    // Members are sorted by the level that they have reached. Only the player has reported his, so he comes first.
    Panel<ClubInfoBindable>().OnClubMemberClicked(0);
    // The player's own entry offers no choice of role.
    EXPECT_FALSE(At<Dropdown>("Choose role").Host()->IsActiveSelf());
    Panel<ClubInfoBindable>().OnClubMemberClicked(1);
    Dropdown &role = At<Dropdown>("Choose role");
    ASSERT_EQ(role.Options().size(), 2u);
    EXPECT_EQ(role.ChosenText(), "Member");
    Step(20);
    // Filling the dropdown with the member's present role must not count as choosing one, so the
    // rank on the backend stays as it was.
    EXPECT_EQ(Team().Users.at("guest-1").Rank, ClubsSdk::UserRank::Member);

    At<Button>("Member info/Expel").Click();
    Step(20);
    EXPECT_EQ(View(), "Expel_Show");
    At<Button>("Expel/Yes").Click();
    Step(40);
    EXPECT_EQ(View(), "Info_Show");
    EXPECT_FALSE(Team().Users.contains("guest-1"));
    EXPECT_EQ(At<Label>("Info/Size/Fact").Text(), "2/50");

    At<Button>("Info/Leave").Click();
    Step(20);
    EXPECT_EQ(View(), "Leave_Show");
    // With only plain members left beside him, the leader is asked for a successor first. The
    // question whether to go follows once guest-2 leads.
    EXPECT_TRUE(At("Handing over").Host()->IsActiveSelf());
    At<Button>("Handing over/Confirm").Click();
    Step(20);
    EXPECT_EQ(Team().Users.at("guest-2").Rank, ClubsSdk::UserRank::Leader);
    EXPECT_TRUE(At("Going").Host()->IsActiveSelf());
    // Refuses the first attempt to leave. The loading sign has to vanish and the view has to stay,
    // so that the same button works the second time.
    backend.AddFault("/clubs/v1/users/", StandIns::Fault::Status(400));
    At<Button>("Going/Yes").Click();
    Step(40);
    EXPECT_EQ(Toast("Overlay message"), "No connection. Please try again.");
    EXPECT_FALSE(At("Leave/Loading").Host()->IsActiveSelf());
    EXPECT_EQ(View(), "Leave_Show");
    TakeErrors();
    At<Button>("Going/Yes").Click();
    Step(40);
    EXPECT_FALSE(CurrentTeam());
    // Either view will do for a player without a team.
    EXPECT_THAT(View(), testing::AnyOf("Join_Show", "SearchList_Show"));
}

TEST_F(TeamPanelsTest, ALeaderAmongAdminsChoosesTheNextOneBeforeLeaving) {
    Found("Golden Buns");
    LetJoin({"guest-1"});
    clubs->UpdateUserRank("guest-1", ClubsSdk::UserRank::Admin);
    Panel<ClubInfoBindable>().OnInfoTabClicked();
    Step(20);
    At<Button>("Info/Leave").Click();
    Step(20);
    // With an admin in the team the screen goes straight to the question, unlike in the test
    // before, where the guests were plain members.
    EXPECT_TRUE(At("Going").Host()->IsActiveSelf());
    At<Button>("Going/Yes").Click();
    Step(20);
    TakeErrors();
    // The attempt to leave has failed while the player still leads, so the choice of a successor
    // appears after all. Once it is confirmed, the same button lets him go.
    EXPECT_TRUE(At("Handing over").Host()->IsActiveSelf());
    At<Button>("Handing over/Confirm").Click();
    Step(20);
    At<Button>("Going/Yes").Click();
    Step(40);
    EXPECT_FALSE(CurrentTeam());
}

// Each step is done, but the answer is lost and the player has to try again.
TEST_F(TeamPanelsTest, ALostAnswerIsNoDeadEnd) {
    // Covers any request to the teams' backend, so it has to be called right before the action
    // whose answer is to be lost.
    const auto loseNext = [this] { backend.AddFault("/clubs/v1/", StandIns::Fault::Lost()); };
    loseNext();
    Found("Golden Buns");
    EXPECT_EQ(View(), "Create_Show");
    // The second attempt meets the team that the first one has already founded, and has to end in
    // its chat rather than in an error.
    Found("Golden Buns");
    EXPECT_EQ(View(), "Chat_Show");

    LetJoin({"guest-1", "guest-2"});
    Panel<ClubInfoBindable>().OnInfoTabClicked();
    Step(20);
    Panel<ClubInfoBindable>().OnClubMemberClicked(1);
    Step(20);
    At<Button>("Member info/Expel").Click();
    Step(20);
    // Only the first round loses its answer. The check at the top of the second round shows that
    // the panel stayed open, and the longer wait gives the client time to give up on the answer.
    for (int tries = 0; tries < 2; ++tries) {
        EXPECT_EQ(View(), "Expel_Show");
        if (tries == 0)
            loseNext();
        At<Button>("Expel/Yes").Click();
        Step(100);
    }
    EXPECT_EQ(View(), "Info_Show");
    // Two of three are left: repeating the expulsion removed nobody else.
    EXPECT_EQ(At<Label>("Info/Size/Fact").Text(), "2/50");

    At<Button>("Info/Leave").Click();
    Step(20);
    // Both steps of leaving are pressed twice, first with the answer lost and then normally. The
    // view must not move on until an answer has arrived.
    for (const char *button : {"Handing over/Confirm", "Going/Yes"}) {
        loseNext();
        At<Button>(button).Click();
        Step(250);
        EXPECT_EQ(View(), "Leave_Show");
        At<Button>(button).Click();
        Step(40);
    }
    EXPECT_FALSE(CurrentTeam());
    EXPECT_THAT(View(), testing::AnyOf("Join_Show", "SearchList_Show"));
    TakeErrors();
}

TEST_F(TeamPanelsTest, ASearchIsNotReplacedByAnEarlierSuggestion) {
    // The first request is the one for suggestions that the hub sent while the fixture was set up.
    EXPECT_THAT(*backend.Requests("/clubs/v1/clubs").at(0).Query("filter"), testing::HasSubstr("\"language\":\"en\""))
        << "As the check mark says";
    // Slows down the suggestions that ShowJoin asks for. The two frames let that request leave
    // first, so its answer comes in after that of the search and could overwrite the results.
    backend.AddFault("/clubs/v1/clubs", StandIns::Fault::Slow(TimeSpan::FromSeconds(1)));
    Panel<ClubsBindable>().ShowJoin();
    Step(2);
    Type("Team to find", "cocoa c");
    Panel<ClubSearchBindable>().OnSearchButtonPressed();
    Step(120);
    EXPECT_FALSE(At("Search button/Loading").Host()->IsActiveSelf());
    const auto items = At("Teams/Items").GetComponentsInChildren<ClubItem>();
    ASSERT_GE(items.size(), 2u);
    for (const ClubItem *item : items)
        EXPECT_THAT(item->GetComponentInChildren<Label>(true)->Text(), testing::StartsWith("Cocoa C"));
    // The list must be fully visible again, not left faded from loading.
    EXPECT_EQ(At("Teams/View").GetComponent<CanvasGroup>()->Alpha(), 1);
}

TEST_F(TeamPanelsTest, OnlyTheTeamThatWasTappedLastIsShownAndJoined) {
    EXPECT_EQ(View(), "SearchList_Show");
    Type("Team to find", "cocoa c");
    Panel<ClubSearchBindable>().OnSearchButtonPressed();
    // A second press during the search must do no harm to the list that the taps below rely on.
    Panel<ClubSearchBindable>().OnSearchButtonPressed();
    Step(20);
    const auto items = At("Teams/Items").GetComponentsInChildren<ClubItem>();
    ASSERT_GE(items.size(), 2u);
    // The slash at the end aims at requests for a single team, not at the search. The first tap
    // gets the slow answer, which arrives after the second team is shown and must not replace it.
    backend.AddFault("/clubs/v1/clubs/", StandIns::Fault::Slow(TimeSpan::FromSeconds(1)));
    items[0]->OnButtonClicked();
    Step();
    items[1]->OnButtonClicked();
    Step(120);
    EXPECT_EQ(View(), "Info_Show_Preview");
    const std::string name = At<Label>("Info/Team name").Text();
    EXPECT_EQ(name, items[1]->GetComponentInChildren<Label>(true)->Text());
    At<Button>("Info/Join").Click();
    Step(40);
    // Joining has to use the team on display, not the one whose answer came last.
    EXPECT_EQ(Team().Name, name);
    EXPECT_EQ(View(), "Chat_Show");

    std::vector<ClubsSdk::ClubInfo> many(130);
    Panel<ClubSearchBindable>().SearchShowCb(many);
    Step(60);
    // Inactive items are counted too, so the surplus must not exist at all, not merely be hidden.
    EXPECT_EQ(At("Teams/Items").GetComponentsInChildren<ClubItem>(true).size(), ClubSearchBindable::MAX_SEARCH_ITEMS);
}

TEST_F(TeamPanelsTest, WhoeverCannotJoinHearsWhy) {
    // The leader is looked up first because the change of the rule below is sent in his name.
    const std::string team = "team-02", leader = backend.Steer<StandIns::Clubs>()->MembersOf(team).front();
    backend.Steer<StandIns::Clubs>()->Patch(
        leader, team, List{Dictionary{{"operation", "Replace"}, {"path", "/joinPermission"}, {"value", "Private"}}});
    // Only the id is filled in. The rule that keeps the player out was set on the backend.
    ClubsSdk::ClubInfo info;
    info.Id = team;
    Panel<ClubInfoBindable>().Setup(info, {}, {}, false);
    Panel<ClubsBindable>().SetAnimatorTrigger("Info_Show_Preview");
    Step(20);
    EXPECT_FALSE(At<Button>("Info/Join").Host()->IsActiveSelf());
    EXPECT_EQ(At<Label>("Info/Rule/Fact").Text(), Norvex::Services::Translation()->Translate("clubs_privacy_private"));
    At<Button>("Info/Can't join").Click();
    EXPECT_EQ(Toast(), Norvex::Services::Translation()->Translate("clubs_cant_join_private"));
}

TEST_F(TeamPanelsTest, NamesKeepToTheirLengthAndComeFromThreeLists) {
    Panel<ClubsBindable>().CreateTabShow();
    const std::string longest(30, 'm');
    Type("Create/Team name/Field", longest);
    // One character more than the 30 allowed leaves the text and its count as they were.
    Type("Create/Team name/Field", longest + "m");
    EXPECT_EQ(At<TextField>("Create/Team name/Field").Text(), longest);
    EXPECT_EQ(At<Label>("Create/Team name/Count").Text(), "30/30");

    Type("Create/Team name/Field", "Sugar Xylophone Bakers");
    Panel<ClubsBindable>().ShowEnterTeamName();
    Step(20);
    EXPECT_EQ(At<Dropdown>("First/Words").ChosenText(), "Sugar");
    // "Xylophone" is not among the words of the second list, so that list shows its empty entry
    // while the words around it are still recognized.
    EXPECT_EQ(At<Dropdown>("Second/Words").ChosenText(), "");
    EXPECT_EQ(At<Dropdown>("Third/Words").ChosenText(), "Bakers");
    // The first entry stands for no word. With the second list empty as well, the name is put
    // together from "Bakers" alone, without stray spaces.
    At<Dropdown>("First/Words").SetValue(0);
    Panel<ClubEnterTeamNameBindable>().SetTeamNameButtonClicked();
    EXPECT_EQ(At<TextField>("Create/Team name/Field").Text(), "Bakers");
}

}
}
