/*
 * Drives the debug pages for the social graph, player profiles and friends as a person would, by
 * typing, choosing, sliding and pressing, and compares their labels and fields with what the
 * backend received. Open builds one page at a time, and the other helpers find its controls by
 * path on every call. Several checks join the texts of two or three fields, so that one comparison
 * covers them all. Press waits for the answer, while tests that must act before the answer click
 * the button themselves.
 */
#include "Game/Accounts/DeviceFixture.h"
#include "Game/Debug/DebugPage.h"

#include "Game/Friends/SocialGraphClient.h"

#include "Engine/UI/Desktop/ComboBox.h"
#include "Engine/UI/Desktop/DesktopSlider.h"
#include "Foundation/Text.h"
#include "StandIns/Backend/Social/Profiles.h"

namespace Tarrowby {
namespace {

using StandIns::Fault;
using testing::AllOf;
using testing::EndsWith;
using testing::HasSubstr;
using testing::StartsWith;

class SocialClientToolsTest : public DeviceTest {
protected:
    SocialClientToolsTest() { PlayOn("phone"); }

    void Open(std::string_view tool) {
        // The old page goes first, so references into it must not be used after the next Open.
        page.reset();
        page.emplace(tool);
        Step(10, frame);
    }
    // Finds an object by its path, such as "AcceptInvite/ResultLabel".
    SceneObject &At(const std::string &path) const {
        const Transform *place = page->root.GetTransform();
        for (const std::string &name : Split(path, '/')) {
            // Each name is sought at any depth below the last place, hidden objects included, and
            // the first match wins. The section's name therefore comes first in a path: several
            // sections have a "ResultLabel", and "AcceptInvite/ResultLabel" takes the one below
            // AcceptInvite.
            const auto all = place->GetComponentsInChildren<Transform>(true);
            const auto found = std::ranges::find(all, name, &Transform::Name);
            if (found == all.end())
                throw Error("There is no " + path);
            place = *found;
        }
        return *place->Host();
    }
    std::string TextAt(const std::string &path) const {
        // A text field gives its content, and anything else the first label found in it, even a
        // hidden one.
        const auto *field = At(path).GetComponent<TextField>();
        return field ? field->Text() : At(path).GetComponentInChildren<Label>(true)->Text();
    }
    void Type(const std::string &path, std::string_view text) const { Type(*At(path).GetComponent<TextField>(), text); }
    static void Type(TextField &field, std::string_view text) {
        // The text is set silently and the edit then ended, so the page hears of one finished
        // edit. Setting the text without EndEdit leaves an edit half done, which one test below
        // relies on.
        field.SetTextWithoutNotify(text);
        field.EndEdit();
    }
    void Press(const std::string &path) {
        At(path).GetComponent<Button>()->Click();
        Step(10, frame);
    }
    void Choose(const std::string &path, int place) const {
        At(path).GetComponent<Norvex::ComboBox>()->SetSelectedIndex(place);
    }
    void SlideTo(const std::string &path, float place) const {
        At(path).GetComponentInChildren<Norvex::DesktopSlider>()->SetValue(place);
    }

    std::optional<DebugPage> page;
};

TEST_F(SocialClientToolsTest, InvitesAreAcceptedAndShownOneByOne) {
    Open("SocialGraphWidget");
    EXPECT_EQ(TextAt("MySocialRecord/textField2") + TextAt("MySocialRecord/textField8"), "[]{}");
    EXPECT_TRUE(page->Has("Entry 0/0"));
    EXPECT_EQ(TextAt("InviteRecords/textField1") + TextAt("InviteRecords/textField3"), "False");
    Press("AcceptInvite/AcceptInviteButton");
    EXPECT_EQ(backend.Requests("/invite/").size(), 0u) << "there is no id";

    Choose("AcceptInvite/ChannelEnumField", 1);
    for (const char *inviter : {"player-001", "player-002", "player-003"}) {
        Type("AcceptInvite/FriendIdTextField", inviter);
        At("AcceptInvite/AcceptInviteButton").GetComponent<Button>()->Click();
        // The id is overwritten while the answer is still on its way. The label must name the
        // inviter that was sent, not what the field holds by then.
        Type("AcceptInvite/FriendIdTextField", "somebody else");
        Step(10, frame);
        EXPECT_EQ(TextAt("AcceptInvite/ResultLabel"), Format("Id:{0} - Success", inviter));
    }
    Choose("InviteRecords/InviteTypeEnum", 1);
    EXPECT_TRUE(page->Has("Entry 1/3"));
    const std::string firstId = TextAt("InviteRecords/textField1");
    // The prefix has 10 characters, so 36 are left for the part that tells invites apart. The
    // third entry is checked below to have a different id.
    EXPECT_THAT(firstId, AllOf(StartsWith("debugMenu-"), testing::SizeIs(46)));
    // The slider counts from 0 and the label from 1, so place 2 is shown as "Entry 3/3", the
    // invite of the last inviter.
    SlideTo("InviteRecords/InviteIndexSlider", 2);
    EXPECT_TRUE(page->Has("Entry 3/3"));
    EXPECT_EQ(TextAt("InviteRecords/textField2") + TextAt("InviteRecords/textField4"), "player-003deeplink_install");
    EXPECT_NE(TextAt("InviteRecords/textField1"), firstId);
    Choose("InviteRecords/InviteTypeEnum", 0);
    EXPECT_TRUE(page->Has("Entry 0/0"));

    Type("AddRemoveFriend/FriendIdTextField", "nobody");
    Press("AddRemoveFriend/AddFriendButton");
    // Only both ends of the text are compared, because the error between them isn't this test's
    // concern.
    EXPECT_THAT(TextAt("AddRemoveFriend/ResultLabel"), AllOf(StartsWith("AddFriend:nobody e:"), EndsWith(" - Fail")));
    Press("DeleteMySocialRecord/DeleteMySocialRecordButton");
    EXPECT_EQ(TextAt("DeleteMySocialRecord/ResultLabel"), "Successfully deleted");
    EXPECT_EQ(TextAt("MySocialRecord/textField2"), "[]");
}

TEST_F(SocialClientToolsTest, AProfileIsSentAsItWasEdited) {
    Open("PlayerProfileWidget");
    const std::string id = TextAt("MyPlayer/Id");
    EXPECT_EQ(id, PlayerId());
    // Typing over the id has no lasting effect: the update goes to the player's own profile, and
    // the field shows the own id again afterwards.
    Type("MyPlayer/Id", "player-001");
    Type("MyPlayer/Real Name", "Bo");
    // An array is well-formed JSON, but it is refused here, and before any request goes out.
    Type("MyPlayer/Data", "[1]");
    backend.ForgetRequests();
    Press("MyPlayer/UpdatePlayerButton");
    EXPECT_THAT(TextAt("MyPlayer/genericLabel"), HasSubstr(" e:Invalid JSON: "));
    EXPECT_TRUE(backend.Requests("/playerprofile/").empty());
    Type("MyPlayer/Data", R"({"hat": 1})");
    Press("MyPlayer/UpdatePlayerButton");
    EXPECT_EQ(Convert<std::string>(backend.Steer<StandIns::Profiles>()->ProfileOf(id)["realName"]), "Bo");
    // The space typed after the colon is gone, so the field shows the data written out anew and
    // not the typed text.
    EXPECT_EQ(TextAt("MyPlayer/Id") + TextAt("MyPlayer/Data"), id + R"({"hat":1})");
}

TEST_F(SocialClientToolsTest, SeveralProfilesAreFetchedAtOnce) {
    Open("PlayerProfileWidget");
    Press("GetPlayers/UpdateDisplayedProfileButton");
    EXPECT_EQ(TextAt("GetPlayers/genericLabel"), "Time: 0 index:0 - Response Success");
    // The empty id between the two commas doesn't count: three profiles come, with the indexes 0
    // to 2.
    Type("GetPlayers/GetPlayersIdTextField", "player-001,,player-002,player-003");
    // There is no EndEdit here, as if someone were still typing. Fetching other players must leave
    // this unfinished text alone.
    At("MyPlayer/Real Name").GetComponent<TextField>()->SetTextWithoutNotify("half a na");
    Press("GetPlayers/GetPlayersButton");
    EXPECT_EQ(TextAt("MyPlayer/Real Name"), "half a na");
    EXPECT_TRUE(page->Has("ResultIndexes (0-2)"));
    EXPECT_EQ(TextAt("GetPlayers/Id"), "player-001");
    EXPECT_EQ(TextAt("GetPlayers/genericLabel"), "Time: 0 index:0 - Response Success") << "nothing says otherwise";
    // The slider only chooses a result. The profile on show stays player-001 until the update
    // button is pressed.
    SlideTo("GetPlayers/ResultIndexSlider", 2);
    EXPECT_EQ(TextAt("GetPlayers/Id"), "player-001");
    Press("GetPlayers/UpdateDisplayedProfileButton");
    EXPECT_EQ(TextAt("GetPlayers/Id"), "player-003");

    // An unknown id still counts as a success, with an empty result, whereas the status 500 below
    // is reported as a failure.
    Type("GetPlayers/GetPlayersIdTextField", "nobody");
    Press("GetPlayers/GetPlayersButton");
    EXPECT_THAT(TextAt("GetPlayers/genericLabel"), EndsWith(" empty - Response Success"));
    EXPECT_EQ(TextAt("GetPlayers/Id") + TextAt("GetPlayers/Level"), "-0");
    backend.AddFault("/profiles", Fault::Status(500));
    Press("GetPlayers/GetPlayersButton");
    EXPECT_THAT(TextAt("GetPlayers/genericLabel"), EndsWith(" - Response Fail"));
    EXPECT_FALSE(page->Has("ResultIndexes (0-2)"));
}

TEST_F(SocialClientToolsTest, AFriendIsRemovedAndComesBack) {
    for (const char *name : {"player-001", "player-002"})
        SocialGraphClient()->AddFriend(name);
    Step(10, frame);
    Open("FriendsWidget");
    EXPECT_TRUE(page->Has("Entry 1/2"));
    SlideTo("friendIndexSlider", 1);
    EXPECT_EQ(TextAt("PlayerId") + TextAt("Installed by me"), "player-002False");
    Press("addRemoveFriendButton");
    // The slider stood at the second of two entries. With that one removed, the page has to fall
    // back to the entry that is left.
    EXPECT_TRUE(page->Has("Entry 1/1"));
    EXPECT_EQ(TextAt("PlayerId"), "player-001");

    // Removed friends have no names until their profiles come.
    backend.AddFault("/profiles", Fault::Status(500));
    Open("FriendsWidget");
    Choose("FriendsCategory", 1);
    // The name is still empty, so the joined text is just the id "player-002" followed by the
    // level "1".
    EXPECT_EQ(TextAt("Name") + TextAt("PlayerId") + TextAt("Unlocked level"), "player-0021");
    // The fault was set without TestBackend::Always and was spent when the page opened, so this
    // fetch brings the name.
    Press("Update Friends List");
    EXPECT_NE(TextAt("Name"), "");
    EXPECT_TRUE(page->Has("Recover friend"));
    // The button that removed the friend before now brings him back, because the chosen category
    // lists removed friends.
    Press("addRemoveFriendButton");
    EXPECT_TRUE(page->Has("Entry 0/0"));
    EXPECT_EQ(OwnSocialRecord()->Friends.size(), 2u);

    // The list is empty at this point and player-007 is no friend, so the typed id alone decides
    // where the life goes.
    Type("PlayerId", "player-007");
    Press("Send Life");
    EXPECT_EQ(backend.Requests("player-007").size(), 1u);
}

// Checks that no tool hangs, and that answers do no harm after its page has closed.
TEST_F(SocialClientToolsTest, TheirPagesCanBeUsedWhileTheBackendIsSilent) {
    SocialGraphClient()->AddFriend("player-001");
    Step(10, frame);
    for (const char *service : {"/socialgraph/", "/playerprofile/", "/inbox/"})
        backend.AddFault(service, Fault::Silent(), TestBackend::Always);
    for (const char *tool : {"SocialGraphWidget", "PlayerProfileWidget", "FriendsWidget"}) {
        SCOPED_TRACE(tool);
        // The first round looks at the buttons straight after the clicks, and the next Open closes
        // that page with its requests unanswered. The second round lets 120 seconds pass, by which
        // time the accepted invite is reported as failed.
        for (const int seconds : {0, 120}) {
            Open(tool);
            // Without an id some buttons send nothing, as the first test shows for AcceptInvite,
            // and there would be no silence to wait through.
            for (TextField *field : page->root.GetComponentsInChildren<TextField>())
                if (field->Name().ends_with("IdTextField"))
                    Type(*field, "player-002");
            for (Button *button : page->root.GetComponentsInChildren<Button>())
                button->Click();
            Step(seconds, TimeSpan::FromSeconds(1));
            for (const Button *button : page->root.GetComponentsInChildren<Button>())
                EXPECT_TRUE(button->IsInteractable()) << button->Name();
        }
        if (tool == std::string_view("SocialGraphWidget")) {
            EXPECT_THAT(TextAt("AcceptInvite/ResultLabel"), EndsWith(" - Fail"));
        }
    }
    page.reset();
    Step(120, TimeSpan::FromSeconds(1));
    // No click was answered, so nothing, not even the deletion of the record, may have changed the
    // friends.
    EXPECT_EQ(OwnSocialRecord()->Friends.size(), 1u);
}

}
}
