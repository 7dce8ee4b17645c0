/*
 * Builds three pages of the debug menu, for the social graph, for player profiles and for friends.
 * A button starts a request, and its callbacks, or an event of the client, later write the outcome
 * into labels and fields. Values that must outlive the building of a page, such as a chosen index
 * or the last answer, live in shared pointers that the callbacks hold by value. Rows read such
 * values when they are refreshed, so the code changes the value first and refreshes afterwards.
 * Where a list can change, the slider for it is rebuilt and starts at the first entry again.
 */
#include "Game/Events/FriendEvents.h"
#include "Game/Friends/SocialGraphClient.h"
#include "Game/Friends/SocialHelper.h"
#include "Game/Inbox/InboxV3Manager.h"
#include "Game/Profile/PlayerRecord.h"
#include "Game/UI/DebugTools/AbstractDebugMenuWidget.h"

#include "CommonSdk/Data/Data.h"
#include "CommonSdk/Utils/JsonExtensions.h"
#include "Foundation/Bytes.h"
#include "Foundation/Text.h"
#include "Hostside/Frames/FrameTime.h"
#include "WendalPlayerProfileSdk/IWendalPlayerProfile.h"

// Tools that try out the clients of the social services. They show what the services answer, whenever that comes.
namespace Tarrowby {

using Kelvane::CommonSdk::FuturePtr;
using Kelvane::CommonSdk::JSON;
using Kelvane::CommonSdk::ToJson;
using Kelvane::WendalPlayerProfileSdk::IWendalPlayerProfile;
using Kelvane::WendalPlayerProfileSdk::PlayerProfilesResponse;
using Kelvane::WendalSocialGraphSdk::IWendalSocialGraph;

template <typename Client>
static DebugFormOf<Client> AddPanel(const DebugFormOf<Client> &page, std::string_view title, std::string_view name) {
    // The title is the caption on the page, whereas the name goes to the box's root object.
    const DebugFormOf<Client> panel = page.AddChildBox(title);
    panel.Root()->SetName(std::string(name));
    return panel;
}

// Tells three outcomes apart: the service deleted the data, it answered that it didn't, or the
// request failed with an exception. For "Player" the second reads "Delete Player failed". The
// callbacks copy the row and the text, since they run after this function has returned.
static void ShowDeletion(const FuturePtr<bool> &deletion, const DebugRow &result, const std::string &what) {
    deletion->Then(
        [=](bool isDeleted) { result.Show(isDeleted ? "Successfully deleted" : "Delete " + what + " failed"); });
    deletion->Catch([result](const std::exception_ptr &error) { result.Show("Exception: " + MessageOf(error)); });
}

// Adds a slider "Entry 1/3" for a list that may change, and returns the chosen index, which ShowFirstEntry resets.
static std::shared_ptr<const int32_t> AddEntries(const DebugFormBase &page, const std::string &name,
                                                 const std::function<size_t()> &count) {
    // Shared between the slider's callbacks and the caller, who reads the index from it. It has to
    // live on the heap because this function returns long before the slider is moved.
    const auto place = std::make_shared<int32_t>(0);
    // This builder runs again when the part "Entries" is refreshed. That sets the index back to 0
    // and takes the slider's range from the list's present size.
    DebugForm(page, {}).Part(
        [=](const DebugForm &part) {
            *place = 0;
            // An empty list would give -1, so the range is held at 0 to 0. The slider can't be
            // used then, nor with a single entry, as there is nothing to choose.
            const int32_t last = std::max(0, int32_t(count()) - 1);
            part.Slider(
                "Entry", [place] { return *place; }, [place](int32_t chosen) { *place = chosen; },
                {.name = name,
                 .from = 0,
                 .to = double(last),
                 .usable = [last] { return last > 0; },
                 .then = AfterEdit::Refresh,
                 .caption =
                     [=] {
                         // Counts again for each caption, as the list may have changed. Index 0 of
                         // three entries gives "Entry 1/3", and an empty list gives "Entry 0/0"
                         // rather than "Entry 1/0".
                         const auto total = int32_t(count());
                         return Format("Entry {0}/{1}", std::min(*place + 1, total), total);
                     }});
        },
        "Entries");
    return place;
}
static void ShowFirstEntry(const DebugFormBase &page) {
    // Comes first because it resets the index, from which the rows refreshed next read their
    // entry.
    page.Refresh({"Entries"});
    page.Refresh();
}

// --- The social graph ---

template <auto Part>
static std::string OwnRecordAsJson() {
    // The member is a template argument and not a captured value. Each instance is therefore a
    // plain function, as the table in AddOwnRecord needs. It fetches the record on each call, so a
    // refresh shows the latest one.
    return ToJson((*OwnSocialRecord()).*Part);
}

// Shows the player's own record as the device has it, with a status line that tells when the panel
// was built or the client last announced a record.
static void AddOwnRecord(const DebugFormOf<IWendalSocialGraph> &page) {
    const auto panel = AddPanel(page, "My social record", "MySocialRecord");
    panel.Button("Get my social record", &IWendalSocialGraph::GetMySocialRecord, {.name = "GetMySocialRecordButton"});
    const DebugRow status = panel.Text("", {.name = "label1"});
    const auto showTime = [status](std::string_view event) {
        status.Show(Format("Time: {0} - {1}", FrameTime::SinceStart(), event));
    };
    showTime("Ctor");
    // Plain function pointers suffice, because none of the readers holds any state. The id is text
    // already and is shown as it is, while the other fields go through JSON.
    const std::pair<std::string_view, std::string (*)()> fields[] = {
        {"Id", [] { return OwnSocialRecord()->Id; }},
        {"Friends", &OwnRecordAsJson<&SocialRecord::Friends>},
        {"Unfriended", &OwnRecordAsJson<&SocialRecord::Unfriended>},
        {"Blocked", &OwnRecordAsJson<&SocialRecord::Blocked>},
        {"InvitesSent", &OwnRecordAsJson<&SocialRecord::InvitesSent>},
        {"InvitesReceived", &OwnRecordAsJson<&SocialRecord::InvitesReceived>},
        {"InvitesAccepted", &OwnRecordAsJson<&SocialRecord::InvitesAccepted>},
        {"Rank", &OwnRecordAsJson<&SocialRecord::Rank>},
        {"Data", &OwnRecordAsJson<&SocialRecord::Data>},
        {"CreatedAt", &OwnRecordAsJson<&SocialRecord::CreatedAt>},
        {"UpdatedAt", &OwnRecordAsJson<&SocialRecord::UpdatedAt>}};
    // Numbers the rows from 1 in the order of the table, so Id becomes textField1 and UpdatedAt
    // textField11. Inserting a field in the middle renames the ones after it.
    for (int32_t number = 1; const auto &[caption, read] : fields)
        panel.Field(caption, read, {.name = Format("textField{0}", number++)});
    // There may be no client, and then the panel stays without updates. The subscription is given
    // the panel's root along with the callback.
    if (IWendalSocialGraph *client = panel.Get())
        client->OnMySocialRecordSet.Add({panel.Root(), [=](const SocialRecordPtr &) {
                                             showTime("OnSocialGraphServiceOnOnMySocialRecordSet");
                                             panel.Refresh();
                                         }});
}

// Lists the player's invitations, but none before the service has answered, even if the device remembers some.
static void AddInvites(const DebugFormOf<IWendalSocialGraph> &page) {
    // Must stand in the same order as the options of the "Type" choice below, whose index picks
    // from this array.
    static constexpr SocialRecord::Invites SocialRecord::*lists[] = {
        &SocialRecord::InvitesSent, &SocialRecord::InvitesReceived, &SocialRecord::InvitesAccepted};
    const auto panel = AddPanel(page, "Invites", "InviteRecords");
    panel.Button("Update invites", &IWendalSocialGraph::GetMySocialRecord, {.name = "UpdateInvitesButton"});
    // Choosing another type also rebuilds the slider, as an index into one list means nothing in
    // another.
    const DebugRow type =
        panel.Choice("Type", std::vector<std::string>{"Sent", "Received", "Accepted"},
                     {.name = "InviteTypeEnum", .then = AfterEdit::Refresh, .refreshes = {"Entries"}});
    // A pointer to a pointer: the callbacks share the outer one, and the event replaces the record
    // behind it. It starts with an empty record, so the code below never has to deal with a
    // missing one.
    const auto announced = std::make_shared<SocialRecordPtr>(std::make_shared<const SocialRecord>());
    const auto invites = [=]() -> const SocialRecord::Invites & {
        // A negative index, for no choice, counts as the first type.
        return (**announced).*lists[std::max(0, type.Chosen())];
    };
    const auto place = AddEntries(panel, "InviteIndexSlider", [=] { return invites().size(); });
    // Looks the invitation up on each refresh. An index past the end, as with an empty list, gives
    // a blank record, which is static so that the returned pointer stays valid.
    const auto invite = panel.Of<const InviteRecord>([=] {
        static const InviteRecord none;
        return size_t(*place) < invites().size() ? &std::next(invites().begin(), *place)->second : &none;
    });
    invite.Field("InviteId", &InviteRecord::InviteId, {.name = "textField1"});
    invite.Field("PlayerId", &InviteRecord::PlayerId, {.name = "textField2"});
    invite.Field("Accepted", &InviteRecord::Accepted, {.name = "textField3"});
    invite.Field("Channel", &InviteRecord::Channel, {.name = "textField4"});
    invite.Field("CreatedAt", &InviteRecord::CreatedAt, {.name = "textField5"});
    invite.Field("UpdatedAt", &InviteRecord::UpdatedAt, {.name = "textField6"});
    IWendalSocialGraph *client = panel.Get();
    if (!client)
        return;
    // Subscribes before the request below, so that its answer can't be missed. The new record is
    // stored before ShowFirstEntry, since the slider's range and the fields are read from it.
    client->OnMySocialRecordSet.Add({panel.Root(), [=](const SocialRecordPtr &record) {
                                         *announced = record;
                                         ShowFirstEntry(panel);
                                     }});
    // Asks at once, so the list fills without a press of the button.
    client->GetMySocialRecord();
}

// Buttons that send the service a request about another player, with the result below.
struct FriendRequests {
    using Request = std::function<FuturePtr<SocialRecordPtr>(IWendalSocialGraph &client, const std::string &playerId)>;

    explicit FriendRequests(const DebugFormOf<IWendalSocialGraph> &panel)
        : buttons(panel.Row()), result(panel.Text("", {.name = "ResultLabel"})) {}

    // Adds a button that sends the request. The result names the player, as another id may have been typed by then.
    void Add(const std::string &caption, const std::string &name, const DebugRow &id, const std::string &title,
             const Request &request) const {
        // Copies the result row into the callback by name. A use of the member itself would hold
        // `this`, and some of these objects are temporaries that are gone when the button is
        // pressed.
        buttons.Button(caption,
                       [=, result = result](IWendalSocialGraph &client) {
                           // Read when the button is pressed, and kept for the callbacks. An empty
                           // id sends nothing and leaves the old result in place.
                           const std::string playerId = id.Text();
                           if (playerId.empty())
                               return;
                           const FuturePtr<SocialRecordPtr> answer = request(client, playerId);
                           // For the title "AddFriend:" and the player 42, the line reads
                           // "AddFriend:42 - Success".
                           answer->Then([=] { result.Show(title + playerId + " - Success"); });
                           answer->Catch([=](const std::exception_ptr &error) {
                               result.Show(title + playerId + " e:" + MessageOf(error) + " - Fail");
                           });
                       },
                       {.name = name});
    }

    // Members are initialised in the order of their declaration, which puts the row of buttons
    // above the result. Swapping these two lines would swap them on the page.
    const DebugFormOf<IWendalSocialGraph> buttons;
    const DebugRow result;
};

// A new random id on each call, so repeated presses don't reuse an invitation's id. The prefix
// tells these invitations from others.
static std::string NewInviteId() { return "debugMenu-" + ToText(Uuid::Random()); }

// Lays out the page for the social graph: the player's record and invitations first, then the
// requests that change something, with the deletion at the bottom.
MENU_TOOL(SocialGraphWidget, "SocialGraph") {
    const auto graph = page.First<IWendalSocialGraph>();
    AddOwnRecord(graph);
    AddInvites(graph);

    const auto friends = AddPanel(graph, "Add or remove a friend", "AddRemoveFriend");
    const DebugRow friendId = friends.Field("Player Id", {.name = "FriendIdTextField"});
    // One object for both buttons, so that they share a row and a result line. The panels below
    // have one button each and use a temporary.
    const FriendRequests friendRequests(friends);
    friendRequests.Add("Add friend", "AddFriendButton", friendId, "AddFriend:", &IWendalSocialGraph::AddFriend);
    friendRequests.Add("Remove friend", "RemoveFriendButton", friendId,
                       "RemoveFriend:", &IWendalSocialGraph::RemoveFriend);

    const auto inviting = AddPanel(graph, "Invite a friend", "InviteFriend");
    const DebugRow invited = inviting.Field("Player Id", {.name = "FriendIdTextField"});
    const DebugRow channel = inviting.Field("Channel", {.name = "ChannelTextField"});
    FriendRequests(inviting).Add("Invite friend", "InviteFriendButton", invited,
                                 "Id:", [channel](IWendalSocialGraph &client, const std::string &playerId) {
                                     // Reads the channel when the button is pressed, as the tester
                                     // may fill it in after the page is built.
                                     return client.InviteFriend(playerId, channel.Text(), NewInviteId());
                                 });

    const auto accepting = AddPanel(graph, "Accept an invite", "AcceptInvite");
    const DebugRow inviter = accepting.Field("Player Id", {.name = "FriendIdTextField"});
    const DebugRow link = accepting.Choice("Channel", std::vector<std::string>{"deeplink", "deeplink_install"},
                                           {.name = "ChannelEnumField"});
    FriendRequests(accepting).Add("Accept invite", "AcceptInviteButton", inviter,
                                  "Id:", [link](IWendalSocialGraph &client, const std::string &playerId) {
                                      // The text of the chosen option is itself the channel that
                                      // is sent, so renaming an option changes the request.
                                      return client.AcceptInvite(playerId, link.Text(), NewInviteId());
                                  });

    const auto deletion = AddPanel(graph, "Delete my social record", "DeleteMySocialRecord");
    const DebugRow result = deletion.Text("", {.name = "ResultLabel"});
    deletion.Button(
        "Delete my social record",
        [result](IWendalSocialGraph &client) { ShowDeletion(client.DeleteMySocialRecord(), result, "SocialRecord"); },
        {.name = "DeleteMySocialRecordButton"});
}

// --- Profiles ---

// The fields of a profile, below a line that tells where it comes from.
class PlayerDataWidget {
public:
    // Builds the label first, so that it stands above the fields, and then a row for each member.
    // Copies of the widget share one profile through `shown`, so a callback that holds a copy
    // still fills the fields on the page.
    explicit PlayerDataWidget(const DebugFormBase &page)
        : genericLabel(DebugForm(page, {}).Text("-", {.name = "genericLabel"})) {
        // Captures the pointer and not the widget, because the rows stay on the page after the
        // function that made the widget has returned.
        const DebugFormOf<PlayerProfile> player(page, [shown = shown] { return shown.get(); });
        // Picks the kind of row from the member's type: arithmetic members such as Level get a
        // number row, others a text row. What the tester enters goes straight into the shared
        // profile, where Get finds it.
        const auto add = [&]<typename T>(std::string_view caption, T PlayerProfile::*member) {
            const auto write = [member](PlayerProfile &edited, const T &value) { edited.*member = value; };
            if constexpr (std::is_arithmetic_v<T>)
                rows.push_back(player.Number(caption, member, write));
            else
                rows.push_back(player.Field(caption, member, write));
        };
        add("Id", &PlayerProfile::Id);
        add("Display Name", &PlayerProfile::DisplayName);
        add("Nickname", &PlayerProfile::NickName);
        add("Real Name", &PlayerProfile::RealName);
        add("Avatar", &PlayerProfile::Avatar);
        add("Picture", &PlayerProfile::Picture);
        add("Level", &PlayerProfile::Level);
        add("Install Date", &PlayerProfile::InstallDate);
        add("Num Friends", &PlayerProfile::NumFriends);
        add("Frame", &PlayerProfile::FrameId);
        add("Club Id", &PlayerProfile::ClubId);
        add("Win Streak", &PlayerProfile::WinStreak);
        // Not tied to a member, unlike the rows above: it holds JSON as text, which may be invalid
        // while it is being typed. Get parses it.
        data = player.Field("Data");
        FillEmpty();
    }

    void SetUpGenericLabel(const std::string &text) const { genericLabel.Show(text); }
    void Fill(const PlayerProfile &player) const { Show(player, JSON::Stringify(player.Data)); }
    void FillEmpty() const {
        // Members that aren't named here keep their default values.
        Show({.Id = "-",
              .DisplayName = "-",
              .NickName = "-",
              .RealName = "-",
              .Avatar = "-",
              .Picture = "-",
              .Level = 0,
              .FrameId = "-",
              .ClubId = "-"},
             "-");
    }
    // Returns the edited profile, but without its id. Throws an ArgumentError if the data is no JSON object.
    PlayerProfile Get() const {
        // Works on a copy, so that clearing the id doesn't empty the field on the page.
        PlayerProfile player = *shown;
        player.Id.clear();
        player.Data = JSON::Parse<Dictionary>(data.Text());
        return player;
    }

private:
    void Show(const PlayerProfile &player, const std::string &dataText) const {
        *shown = player;
        // Needs its text set directly, as it has no member from which a refresh could read.
        data.Show(dataText);
        // Refreshes these rows alone, to keep what is being typed elsewhere on the page.
        for (const DebugRow &row : rows)
            row.Refresh();
    }

    const DebugRow genericLabel;
    std::vector<DebugRow> rows;
    DebugRow data;
    // The profile behind the rows: Show replaces its contents and never the pointer, which the
    // rows have captured.
    const std::shared_ptr<PlayerProfile> shown = std::make_shared<PlayerProfile>();
};

static std::string FailureLine(const std::exception_ptr &error) {
    return Format("Time: {0} e:{1} - Response Fail", FrameTime::SinceStart(), MessageOf(error));
}

static void AddOwnProfile(const DebugFormOf<IWendalPlayerProfile> &page) {
    const auto panel = AddPanel(page, "My player", "MyPlayer");
    // Made before the fields so that the buttons stand above them, although they are filled in
    // later because their callbacks need the fields.
    const auto buttons = panel.Row();
    const PlayerDataWidget fields(panel);
    fields.SetUpGenericLabel(Format("Time: {0} - Setup", FrameTime::SinceStart()));
    buttons.Button("Get my player", &IWendalPlayerProfile::GetMyPlayer, {.name = "GetMyPlayerButton"});
    buttons.Button("Update player",
                   [fields](IWendalPlayerProfile &client) {
                       // Invalid JSON in the data field makes Get throw before UpdatePlayer is
                       // called, so nothing is sent. The label then shows the error.
                       try {
                           client.UpdatePlayer(std::make_shared<const PlayerProfile>(fields.Get()));
                       } catch (const ArgumentError &) {
                           fields.SetUpGenericLabel(FailureLine(std::current_exception()));
                       }
                   },
                   {.name = "UpdatePlayerButton"});
    IWendalPlayerProfile *client = panel.Get();
    if (!client)
        return;
    // Shows the profile that the client holds now, so the panel isn't blank until the next event.
    fields.Fill(*client->MyPlayer());
    client->OnMyPlayerSet.Add({panel.Root(), [fields](const PlayerPtr &player) {
                                   fields.SetUpGenericLabel(
                                       Format("Time: {0} - OnMyPlayerSet", FrameTime::SinceStart()));
                                   // Replaces what is in the fields, including edits that were not
                                   // sent.
                                   fields.Fill(*player);
                               }});
}

// Fetches the profile of one player by a typed id and shows it in fields of its own.
static void AddProfileOfOne(const DebugFormOf<IWendalPlayerProfile> &page) {
    const auto panel = AddPanel(page, "Get player", "GetPlayer");
    const DebugRow id = panel.Field("Id", {.name = "GetPlayerIdTextField"});
    const auto buttons = panel.Row();
    const PlayerDataWidget fields(panel);
    buttons.Button("Get player",
                   [=](IWendalPlayerProfile &client) {
                       if (id.Text().empty())
                           return;
                       const FuturePtr<PlayerPtr> answer = client.GetPlayer(id.Text());
                       answer->Then([fields](const PlayerPtr &player) {
                           fields.SetUpGenericLabel(Format("Time: {0} - Response Success", FrameTime::SinceStart()));
                           fields.Fill(*player);
                       });
                       answer->Catch([fields](const std::exception_ptr &error) {
                           fields.SetUpGenericLabel(FailureLine(error));
                           // Clears the fields, so that the profile of an earlier request isn't
                           // mistaken for an answer to this one.
                           fields.FillEmpty();
                       });
                   },
                   {.name = "GetPlayerButton"});
}

// The profiles of the last good answer, from which a slider chooses.
struct ProfileBatch {
    std::vector<PlayerProfile> players;
    // Belongs to the answer and not to the display: choosing another profile later still shows the
    // time at which the answer came.
    float lastResponseTime = 0;
    // The slider's greatest index; nullopt before the first profiles have come.
    std::optional<size_t> last;
    // May lie outside `players`, since an empty answer clears the list but leaves the index alone.
    // Readers must check it.
    int32_t index = 0;
    // False from a failed request until the next answer with profiles.
    bool isSliderShown = true;
};

static void AddProfilesOfMany(const DebugFormOf<IWendalPlayerProfile> &page) {
    const auto panel = AddPanel(page, "Get players", "GetPlayers");
    const DebugRow ids = panel.Field("Ids", {.name = "GetPlayersIdTextField"});
    const auto buttons = panel.Row();
    const auto batch = std::make_shared<ProfileBatch>();
    // A part of its own, so that it can be rebuilt in place, between the buttons and the fields.
    // With four profiles its caption is "ResultIndexes (0-3)", and before the first answer it is
    // "ResultIndexes (-)".
    const DebugPart slider = panel.Part(
        [batch](const auto &part) {
            if (batch->isSliderShown)
                part.Slider(
                    batch->last ? Format("ResultIndexes (0-{0})", *batch->last) : "ResultIndexes (-)",
                    [batch] { return batch->index; }, [batch](int32_t index) { batch->index = index; },
                    {.name = "ResultIndexSlider", .from = 0, .to = double(batch->last.value_or(0))});
        },
        "ResultIndexes");
    const PlayerDataWidget fields(panel);
    const auto onAnswer = [=](const PlayerProfilesResponse &answer) {
        batch->players = answer.Players;
        batch->lastResponseTime = FrameTime::SinceStart();
        // Clears the fields but leaves the slider as it was. Returning here also keeps the
        // subtraction below from wrapping around on a size of 0.
        if (answer.Players.empty()) {
            fields.SetUpGenericLabel(Format("Time: {0} empty - Response Success", batch->lastResponseTime));
            return fields.FillEmpty();
        }
        batch->last = answer.Players.size() - 1;
        batch->index = 0;
        batch->isSliderShown = true;
        // Must follow the changes to the batch, because the slider reads its range, index and
        // visibility from there while it is built.
        slider.Rebuild();
        fields.Fill(answer.Players.front());
    };
    // Hides the slider but keeps the profiles of the last answer. With the index at 0, the button
    // for the chosen one then shows the first of them, if there are any.
    const auto onFailure = [=](const std::exception_ptr &error) {
        batch->index = 0;
        batch->isSliderShown = false;
        slider.Rebuild();
        fields.SetUpGenericLabel(FailureLine(error));
        fields.FillEmpty();
    };
    buttons.Button("Get players",
                   [=](IWendalPlayerProfile &client) {
                       if (ids.Text().empty())
                           return;
                       // The ids are separated by commas: "a,b" asks for two players.
                       const FuturePtr<PlayerProfilesResponse> answer = client.GetPlayers(Split(ids.Text(), ','));
                       answer->Then(onAnswer);
                       answer->Catch(onFailure);
                   },
                   {.name = "GetPlayersButton"});
    // Moving the slider just stores the index. This button is what brings the chosen profile into
    // the fields.
    buttons.Button("Show the chosen one",
                   [=] {
                       fields.SetUpGenericLabel(
                           Format("Time: {0} index:{1} - Response Success", batch->lastResponseTime, batch->index));
                       // Fails for an empty batch, as before the first answer. The label has
                       // changed by then, but the fields keep what they show.
                       if (size_t(batch->index) < batch->players.size())
                           fields.Fill(batch->players[size_t(batch->index)]);
                   },
                   {.name = "UpdateDisplayedProfileButton"});
}

// Lays out the page for profiles: the player's own, one by id, several by their ids, and the
// deletion of his own.
MENU_TOOL(PlayerProfileWidget, "PlayerProfile") {
    const auto profiles = page.First<IWendalPlayerProfile>();
    AddOwnProfile(profiles);
    AddProfileOfOne(profiles);
    AddProfilesOfMany(profiles);
    const auto deletion = AddPanel(profiles, "Delete my player", "DeletePlayer");
    const DebugRow result = deletion.Text("", {.name = "ResultLabel"});
    deletion.Button("Delete my player",
                    [result](IWendalPlayerProfile &client) { ShowDeletion(client.DeleteMyPlayer(), result, "Player"); },
                    {.name = "DeletePlayerButton"});
}

// --- Friends ---

struct FriendLists {
    std::vector<PlayerPtr> friends;
    // The removed friends by their ids. Until a profile is loaded, it holds only the id.
    std::map<std::string, PlayerPtr> removed;

    // Gives the list for the chosen category, with the option's text as the key. Removed friends
    // come in the order of their ids, as the map keeps them.
    std::vector<PlayerPtr> Of(const DebugRow &category) const {
        if (category.Text() != "Removed")
            return friends;
        std::vector<PlayerPtr> players;
        for (const auto &[id, player] : removed)
            players.push_back(player);
        return players;
    }
};

// Fills the removed friends in two steps: entries that hold just an id at once, then the profiles
// when they arrive. `show` is called after the second step, or right away if there is nobody to
// load.
static void UpdateRemovedFriendsList(const std::shared_ptr<FriendLists> &lists, const Action &show) {
    const std::vector<std::string> ids = OwnSocialRecord()->Unfriended;
    // Starts from nothing, so that a friend who was added back disappears from the list.
    lists->removed.clear();
    for (const std::string &id : ids)
        lists->removed[id] = std::make_shared<const PlayerProfile>(PlayerProfile{.Id = id});
    if (ids.empty())
        return show();
    auto *const profiles = FindFeature<IWendalPlayerProfile>();
    // Without a client for profiles the entries keep just their ids, and `show` isn't called.
    if (!profiles)
        return;
    profiles->GetPlayers(ids)->Then([=](const PlayerProfilesResponse &answer) {
        // Skips players who are no longer in `removed`: they may have become friends again since the request.
        for (const PlayerProfile &player : answer.Players)
            if (const auto known = lists->removed.find(player.Id); known != lists->removed.end())
                known->second = std::make_shared<const PlayerProfile>(player);
        // An answer without profiles has changed nothing, so the page isn't moved back to its
        // first entry for it.
        if (!answer.Players.empty())
            show();
    });
}

// Lets the tester browse current and removed friends, and send lives, ask for them, or change the
// friendship for the id shown. The lists are shared by the callbacks, and the chosen category
// decides which one the page reads.
MENU_TOOL(FriendsWidget, "Friends") {
    const auto graph = page.First<IWendalSocialGraph>();
    const auto lists = std::make_shared<FriendLists>();
    const DebugRow category =
        page.Choice("", std::vector<std::string>{"Friends", "Removed"},
                    {.name = "FriendsCategory", .then = AfterEdit::Refresh, .refreshes = {"Entries"}});
    graph.Button("Update Friends List", &IWendalSocialGraph::GetMySocialRecord);
    // Reads the category on each count, so the same slider serves both lists.
    const auto place = AddEntries(page, "friendIndexSlider", [=] { return lists->Of(category).size(); });
    // Gives null when the index is past the end, as in an empty list. The rows below have to cope
    // with that.
    const auto shown = [=] {
        const std::vector<PlayerPtr> players = lists->Of(category);
        return size_t(*place) < players.size() ? players[size_t(*place)] : nullptr;
    };
    // The plain pointer remains valid after the temporary shared one is gone, because the lists
    // still own the profile.
    const auto player = page.Of<const PlayerProfile>([=] { return shown().get(); });
    player.Field("Name", &PlayerProfile::DisplayName);
    player.Field("Real Name", &PlayerProfile::RealName);
    // Shows the friend's id. The tester can type another one, to which the buttons below then apply.
    const DebugRow id = page.Field("PlayerId", [=] { return shown() ? shown()->Id : ""; }, [](const std::string &) {});
    player.Field("Installed by me",
                 [](const PlayerProfile &friend_) { return SocialHelper::InstalledFromMyInvite(friend_.Id); });
    player.Field("Unlocked level", &PlayerProfile::Level);
    player.Field("Avatar", &PlayerProfile::Avatar);
    player.Field("Picture URL", &PlayerProfile::Picture);
    player.Field("Frame", &PlayerProfile::FrameId);

    const auto inbox = page.First<InboxV3Manager>();
    // Makes a button's callback for any type of message. The message is copied into it, while the
    // recipient is read from the id field when the button is pressed.
    const auto send = [id](const auto &message) {
        return [=](InboxV3Manager &manager) {
            if (!id.Text().empty())
                manager.SendMessages(message, {id.Text()});
        };
    };
    inbox.Button("Send Life", send(SendLifeMessageContent()));
    inbox.Button("Request Life", send(RequestLifeMessageContent()));
    // One button for two opposite requests: it adds the friend back in the category "Removed" and
    // removes him otherwise. The caption follows the same test, so the two must be changed
    // together.
    graph.Button("Remove friend",
                 [=](IWendalSocialGraph &client) {
                     const std::string playerId = id.Text();
                     if (playerId.empty())
                         return;
                     const auto change =
                         category.Text() == "Removed" ? client.AddFriend(playerId) : client.RemoveFriend(playerId);
                     // Fetches the record again after a successful change, so that the
                     // subscription at the end of this tool can bring the removed friends up to
                     // date.
                     change->Then([] { SocialGraphClient()->GetMySocialRecord(); });
                 },
                 {.name = "addRemoveFriendButton",
                  .caption = [category] { return category.Text() == "Removed" ? "Recover friend" : "Remove friend"; }});

    const DebugForm form = page;
    // Checks the category when the profiles arrive, not when they are requested. A tester who has
    // switched to the current friends meanwhile keeps his place in that list.
    const auto showRemoved = [=] {
        if (category.Text() == "Removed")
            ShowFirstEntry(form);
    };
    const auto onFriendsListUpdated = [=] {
        // Updated in both categories, so that the current friends are right when the tester
        // switches back to them.
        lists->friends = SocialHelper::GetAllFriends();
        if (category.Text() == "Removed")
            UpdateRemovedFriendsList(lists, showRemoved);
        else
            ShowFirstEntry(form);
    };
    onFriendsListUpdated();
    // Loads the removed friends even while the other category is shown, so that they are there
    // when the tester switches.
    UpdateRemovedFriendsList(lists, showRemoved);
    page.On<FriendsListUpdated>(onFriendsListUpdated);
    // Covers changes to the record itself, which holds the ids of removed friends, while the event
    // above covers the list of current ones.
    if (IWendalSocialGraph *client = graph.Get())
        client->OnMySocialRecordSet.Add(
            {page.Root(), [=](const SocialRecordPtr &) { UpdateRemovedFriendsList(lists, showRemoved); }});
}

}
