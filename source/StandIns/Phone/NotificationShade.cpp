/*
 * Plays the phone's notification system on top of one tree of records. The plug-in and Receive()
 * add entries to "pending", DeliverDue() moves them to "showing" when their time has come, and
 * ListShowing() offers those to the player when the game starts or is resumed. A tapped
 * notification waits under "opened" until the game fetches it with getNotification(). Changes only
 * set a flag; the records reach the disk through ShadeKeeper's late update or quit, so a
 * ShadeKeeper must exist for them to last.
 */
#include "StandIns/Phone/NotificationShade.h"

#include "StandIns/Phone/PhoneSheet.h"
#include "StandIns/Phone/PhoneStorage.h"

#include "Foundation/Conversion.h"
#include "Foundation/Describe.h"
#include "Foundation/Files.h"
#include "Foundation/Format.h"
#include "Foundation/Json.h"
#include "Foundation/ProcessState.h"
#include "Foundation/Random.h"
#include "Hostside/Canvas/EventSystem.h"
#include "Hostside/Scene/Stage.h"
#include "NotificationsSdk/AndroidNotificationService.h"

namespace StandIns {

using namespace Kelvane::NotificationsSdk;

namespace {

// The phone's records of notifications, in a file of this form:
// {"refusals", "isAllowed", "token", "lastId", "badge", "defaultChannel", "channels": {ID: {...}}, "opened",
//  "pending" and "showing": {ID: {"title", "message", "channelId", "userInfo", "push", "due", "every"}}}
// "due" is in Unix milliseconds, "every" in seconds.
class ShadeBooks {
public:
    // The records, which are read when they are first asked for.
    Dictionary Tree() {
        if (!tree)
            BeginWith(PhoneStorage::Read("notifications"));
        return tree;
    }
    // Adds the three parts that are missing, because Part() expects them to be dictionaries. This
    // doesn't count as a change, so merely reading the records doesn't cause a write.
    void BeginWith(const Dictionary &stored) {
        tree = stored;
        for (const std::string_view part : {"channels", "pending", "showing"})
            if (!tree.Has(part))
                tree.Set(part, Dictionary());
    }
    // Returns the part itself, not a copy: what the caller sets in it changes the tree. Whoever
    // does so has to use ChangedPart() or set `hasChanged`, or the change isn't stored.
    Dictionary Part(std::string_view name) { return Tree()[name].AsDictionary(); }
    // An entry that was never set counts as 0, so a new phone has no permission, no refusals and
    // an empty badge.
    int64_t Number(std::string_view name) {
        const Value *value = Tree().Find(name);
        return value ? Convert<int64_t>(*value) : 0;
    }
    std::string Text(std::string_view name) {
        const Value *value = Tree().Find(name);
        return value ? std::string(value->AsText()) : "";
    }
    void Set(std::string_view name, const Value &value) { Changed().Set(name, value); }
    // Returns the tree, for the caller to change. The next Write() stores it.
    Dictionary Changed() {
        // The flag is raised before the caller makes its change. That works as long as the change
        // is made before the next Write(), so the returned tree shouldn't be kept for later.
        hasChanged = true;
        return Tree();
    }
    Dictionary ChangedPart(std::string_view name) { return Changed()[name].AsDictionary(); }

    // Called only at the end of the frame, so that the app's calls don't wait for the disk.
    void Write() {
        // The flag is cleared before the attempt, so a write that fails isn't repeated every frame
        // but waits for the next change.
        if (!std::exchange(hasChanged, false))
            return;
        try {
            PhoneStorage::Write("notifications", tree);
        } catch (const FileError &) {
            // The changes can't be stored, so they only hold until the game ends.
        }
    }

    bool IsAllowed() { return Number("isAllowed") != 0; }
    // The last number is stored with the records, so numbers go on after a restart and don't
    // collide with notifications that are still pending. The first one is 1.
    int32_t NextId() {
        Set("lastId", Number("lastId") + 1);
        return int32_t(Number("lastId"));
    }

    // Moves what is due from "pending" to "showing", or drops it if notifications aren't allowed. What repeats also
    // stays pending, for its next time.
    void DeliverDue() {
        const int64_t now = Clock::Current().UnixMilliseconds();
        // The IDs are collected first because the second loop removes entries from "pending",
        // which mustn't happen while it is being iterated.
        std::vector<std::string> due;
        for (const auto &[id, entry] : Part("pending"))
            if (Convert<int64_t>(entry.AsDictionary()["due"]) <= now)
                due.emplace_back(id);
        for (const std::string &id : due) {
            const Dictionary entry = Part("pending")[id].AsDictionary();
            const int64_t every = Convert<int64_t>(entry["every"]) * 1000;
            // "showing" gets a clone, because `entry` is the pending record itself and gets a new
            // "due" below. Without the clone, the shown notification would take on the time of its
            // next repetition, and Age() would be wrong.
            if (IsAllowed())
                Part("showing").Set(id, Value(entry).Clone());
            // A repeating entry moves to its next regular time after now, and the times it missed
            // are dropped. With a due time of 10,000, an interval of 60,000 and now at 150,000, it
            // is 140,000 late; the remainder is 20,000, so the next time is 150,000 + 60,000 -
            // 20,000 = 190,000, which is three intervals after the first.
            if (every == 0)
                Part("pending").Remove(id);
            else
                entry.Set("due", now + every - (now - Convert<int64_t>(entry["due"])) % every);
        }
        // Needed because the loop changes the parts through Part(), which doesn't raise the flag.
        hasChanged |= !due.empty();
    }

    // True while the list is on the screen. It isn't part of the stored records, so it starts as
    // false in each run.
    bool isListed = false;

private:
    Dictionary tree = nullptr;
    bool hasChanged = false;
};
constinit ProcessWide<ShadeBooks> shadeBooks;
constinit ProcessWide<NotificationShade> theNotificationShade;

// --- The list ---

// Returns how long ago the notification came, such as " (9 hours ago)", or nothing in its first two hours.
std::string Age(const Dictionary &notification) {
    // Whole hours since the notification was due, rounded down. 47 hours give "(47 hours ago)",
    // while 50 hours give 50 / 24 = 2, so "(2 days ago)".
    const int64_t hours = (Clock::Current().UnixMilliseconds() - Convert<int64_t>(notification["due"])) / 3'600'000;
    return hours < 2 ? "" : hours < 48 ? Format(" ({0} hours ago)", hours) : Format(" ({0} days ago)", hours / 24);
}

// Shows the list of notifications. Returns false if there are none, or if the list is open already.
bool ListShowing(const std::string &closing, const Delegate<void(const Dictionary &tapped)> &onClosed) {
    shadeBooks.Get().DeliverDue();
    const Dictionary showing = shadeBooks.Get().Part("showing");
    // The order matters: with nothing to show, the exchange isn't reached, and the list isn't
    // marked as open.
    if (showing.IsEmpty() || std::exchange(shadeBooks.Get().isListed, true))
        return false;
    PhoneSheet sheet{"NotificationShade", "While you were away", "Tap one to open the game with it.", {}};
    // Runs parallel to the first choices of the sheet, so a choice below its size is an index into
    // it. The closing choice comes last and has no ID.
    std::vector<std::string> ids;
    for (const auto &[id, entry] : showing) {
        ids.emplace_back(id);
        sheet.choices.emplace_back(entry.AsDictionary()["title"].AsText());
        sheet.notes.push_back(Format("{0}{1}", entry.AsDictionary()["message"].AsText(), Age(entry.AsDictionary())));
    }
    sheet.choices.push_back(closing);
    PhoneSheet::Show(sheet, [ids, onClosed](size_t choice) {
        ShadeBooks &books = shadeBooks.Get();
        // Looked up again because the game can clear the notifications while the sheet is open. A
        // tapped one that has gone by then is treated like the closing choice, with a null entry.
        const Value *tapped = choice < ids.size() ? books.Part("showing").Find(ids[choice]) : nullptr;
        const Dictionary entry = tapped ? tapped->AsDictionary() : nullptr;
        if (entry)
            books.Set("opened", Dictionary{{"push", entry["push"]}, {"userInfo", entry["userInfo"]}});
        // Clears the whole list, whichever choice was made. `entry` stays valid, since the part is
        // replaced by a new dictionary and not emptied.
        books.Set("showing", Dictionary());
        // The list has to count as closed before `onClosed` runs, because ShadeKeeper::Open()
        // resumes the app from there, which can ask for the list again.
        books.isListed = false;
        onClosed(entry);
    });
    return true;
}

// Stores the phone's notifications. When the player returns to the game, lists those that have come.
class ShadeKeeper final : public Component {
public:
    // Finds the keeper in the stage or creates it. It survives scene loads, so later calls find
    // the same one and the records go on being stored.
    static ShadeKeeper &Current() {
        const std::vector<ShadeKeeper *> present = Stage::Current().FindComponents<ShadeKeeper>();
        if (!present.empty())
            return *present.front();
        SceneObject *host = SceneObject::New("Notification shade");
        host->SurviveSceneLoads();
        return *host->AddComponent<ShadeKeeper>();
    }
    static void Describe(TypeDescription<ShadeKeeper> type) { type.Base<Component>(); }

    // Set when the plug-in is opened. Before that it is null, and Open() leaves out the message.
    std::shared_ptr<Kelvane::PluginCore::IHostsidePluginContext> context;
    int64_t callbackId = 0;

private:
    void OnLateUpdate() override { shadeBooks.Get().Write(); }
    void OnApplicationQuit() override { shadeBooks.Get().Write(); }
    void OnApplicationPause(bool isPaused) override {
        if (!isPaused)
            ListShowing("Back to the game", {this, [this](const Dictionary &tapped) {
                                                 if (tapped)
                                                     Open(tapped);
                                             }});
    }
    // Reports the tapped notification. Then pauses and resumes the app, which makes it ask what has opened it.
    void Open(const Dictionary &entry) const {
        // "Data" is JSON text inside the JSON of the message, so the dictionary is encoded once
        // here and once more as part of the whole.
        const std::string data = Json::Stringify(Dictionary{{"push", entry["push"]}, {"userInfo", entry["userInfo"]}});
        if (context)
            context->sendMessage("OnCallbackReceived",
                                 Json::Stringify(Dictionary{{"CallbackId", callbackId}, {"Data", data}}));
        Stage::Current().SetPaused(true);
        Stage::Current().SetPaused(false);
    }
};
DESCRIBED_TYPE(ShadeKeeper, "StandIns.ShadeKeeper")

}

// --- For the program, tests and tours ---

NotificationShade &NotificationShade::Current() { return theNotificationShade.Get(); }

// Doesn't deliver anything first, so entries that are overdue but not yet moved are included.
std::vector<NotificationShade::Entry> NotificationShade::Pending() {
    std::vector<Entry> pending;
    for (const auto &[id, value] : shadeBooks.Get().Part("pending")) {
        const Dictionary entry = value.AsDictionary();
        pending.push_back({.id = Parse<int32_t>(id),
                           .title = std::string(entry["title"].AsText()),
                           .message = std::string(entry["message"].AsText()),
                           .due = DateTime::FromUnixMilliseconds(Convert<int64_t>(entry["due"])),
                           .channelId = std::string(entry["channelId"].AsText())});
    }
    // Entries with the same due time keep the order in which the records hold them.
    std::ranges::stable_sort(pending, {}, &Entry::due);
    return pending;
}

int32_t NotificationShade::Badge() { return int32_t(shadeBooks.Get().Number("badge")); }

// Simulates a push message. It is refused with false unless the owner has allowed notifications
// and the app has a device token.
bool NotificationShade::Receive(const std::string &title, const std::string &message, const Dictionary &userInfo) {
    ShadeBooks &books = shadeBooks.Get();
    if (!books.IsAllowed() || books.Text("token").empty())
        return false;
    // The entry is due at once but goes through "pending" like the others, so it shows up with the
    // next DeliverDue(). Its interval of 0 makes that remove it from "pending".
    books.ChangedPart("pending").Set(ToText(books.NextId()),
                                     Dictionary{{"title", title},
                                                {"message", message},
                                                {"channelId", IAndroidService::DefaultChannelId},
                                                {"userInfo", Json::Stringify(userInfo)},
                                                {"push", true},
                                                {"due", Clock::Current().UnixMilliseconds()},
                                                {"every", 0}});
    return true;
}

// Calls `onOpened` right away if there is nothing to list, otherwise when the list is closed,
// whether by a tap on a notification or by "Open the game". A tapped one is already recorded under
// "opened" by then.
void NotificationShade::Greet(const Action &onOpened) {
    bool isListed = false;
    try {
        isListed = ListShowing("Open the game", [onOpened](const Dictionary &) { onOpened(); });
    } catch (const Error &) {
        // Damaged records are dropped, or they would keep the game from ever starting again.
        shadeBooks.Get().BeginWith(Dictionary());
    }
    if (!isListed)
        return onOpened();
    // The list can come up before a scene has brought an event system, and without one the player
    // couldn't tap its choices.
    if (!EventSystem::Current()) {
        SceneObject *input = SceneObject::New("EventSystem");
        input->AddComponent<EventSystem>();
        input->SurviveSceneLoads();
    }
    // Makes sure that what the player does with the list is stored, even though the plug-in may
    // not have been opened yet.
    ShadeKeeper::Current();
}

// --- The plug-in ---

class NotificationPlugin final : public IHostsideNotificationManager, public Target {
public:
    void open(std::shared_ptr<Kelvane::PluginCore::IHostsidePluginContext> newContext, int64_t callbackId,
              const std::optional<FirebaseOptions> &) override {
        // Both need the context: the keeper reports tapped notifications with it, the plug-in the
        // result of the permission request.
        ShadeKeeper::Current().context = context = std::move(newContext);
        ShadeKeeper::Current().callbackId = callbackId;
        books.DeliverDue();
    }

    int32_t setNotification(const Notification &notification) override {
        return setRepeatingNotification(notification, 0);
    }
    // The start is given in milliseconds from now, the interval in seconds. With 60,000 and 86,400
    // the notification first comes after a minute and then once a day; an interval of 0 means that
    // it comes once.
    int32_t setRepeatingNotification(const Notification &notification, int64_t intervalSeconds) override {
        const int32_t id = books.NextId();
        books.ChangedPart("pending").Set(
            ToText(id), Dictionary{{"title", notification.title},
                                   {"message", notification.message},
                                   {"channelId", notification.channelId},
                                   {"userInfo", notification.userInfo},
                                   {"push", false},
                                   {"due", Clock::Current().UnixMilliseconds() + notification.millisecondsUntil},
                                   {"every", intervalSeconds}});
        return id;
    }
    void cancelPendingNotification(int32_t id) override {
        // What is already due has come as far as the player is concerned, so it is moved to
        // "showing" before the cancellation. Otherwise, cancelling would also take away
        // notifications from the time the game was closed.
        books.DeliverDue();
        books.ChangedPart("pending").Remove(ToText(id));
    }
    void cancelAllNotifications() override {
        books.DeliverDue();
        // The check avoids a write when there is nothing to cancel.
        if (!books.Part("pending").IsEmpty())
            books.Set("pending", Dictionary());
    }
    void clearShowingNotifications() override {
        if (!books.Part("showing").IsEmpty())
            books.Set("showing", Dictionary());
    }
    // Hands out the tapped notification once: the entry is set to null afterwards, so the next
    // call returns an empty text until another one is tapped.
    std::string getNotification() override {
        const Value *opened = books.Tree().Find("opened");
        if (!opened || opened->IsNull())
            return "";
        const std::string json = Json::Stringify(*opened);
        books.Set("opened", nullptr);
        return json;
    }
    std::string getActiveNotificationsIds() override {
        const List ids;
        for (const auto &[id, entry] : books.Part("showing"))
            ids.Add(Parse<int32_t>(id));
        return Json::Stringify(ids);
    }

    // --- The permission ---

    bool notificationsAllowed() override { return books.IsAllowed(); }
    // True after exactly one refusal. Before the first request and from the second refusal on, the
    // answer is false.
    bool shouldShowRequestNotificationsPermissionRationale() override {
        return !books.IsAllowed() && books.Number("refusals") == 1;
    }
    void requestNotificationsPermission() override {
        // Asks even after a refusal, since there are no system settings in which the owner could allow notifications
        // later.
        if (books.IsAllowed() || !NotificationShade::Current().asksOwner)
            return Finish();
        PhoneSheet::Show({"PermissionSheet",
                          "Allow Tarrowby to send you notifications?",
                          "They come only while the game is closed.",
                          {"Allow", "Don't allow"}},
                         {this, [this](size_t choice) {
                              // The permission is kept as the number 1, since IsAllowed() compares
                              // a number with 0. The other choice adds a refusal, which the
                              // rationale above depends on.
                              if (choice == 0)
                                  books.Set("isAllowed", 1);
                              else
                                  books.Set("refusals", books.Number("refusals") + 1);
                              Finish();
                          }});
    }
    // Has no effect without the permission, and getDeviceToken() then goes on returning an empty
    // text.
    void registerForRemoteNotifications() override { DrawToken(); }
    // With an empty token, Receive() turns push messages away. Registering again draws a new
    // token, not the old one.
    void unregisterForRemoteNotifications() override { books.Set("token", ""); }
    std::string getDeviceToken() override { return books.Text("token"); }

    // --- Channels and the badge ---

    void setChannelGroup(const std::string &channel) override {
        const Dictionary record = Json::Parse(channel).AsDictionary();
        SetChannel(record["channelId"].AsText(), record);
    }
    void deleteChannelGroup(const std::string &channelId) override { books.ChangedPart("channels").Remove(channelId); }
    void setDefaultChannelGroup(const std::string &channel) override {
        const Dictionary record = Json::Parse(channel).AsDictionary();
        // Overwrites the ID that the game sent, so that the record agrees with the key under which
        // it is stored.
        record.Set("channelId", IAndroidService::DefaultChannelId);
        SetChannel(IAndroidService::DefaultChannelId, record);
    }
    std::string getNotificationChannels() override {
        const List channels;
        for (const auto &[id, channel] : books.Part("channels"))
            channels.Add(channel);
        return Json::Stringify(Dictionary{{"channels", channels}});
    }
    void clearBadgeCount() override { setBadgeCount(0); }
    void setBadgeCount(int32_t count) override {
        if (books.Number("badge") != count)
            books.Set("badge", count);
    }

    static void Describe(TypeDescription<NotificationPlugin> type) { type.Interface<IHostsideNotificationManager>(); }

private:
    void SetChannel(std::string_view id, const Dictionary &record) {
        const Value *present = books.Part("channels").Find(id);
        // A channel that equals the stored one is left alone, so a game that sets the same
        // channels at every start doesn't cause a write.
        if (!present || *present != Value(record))
            books.ChangedPart("channels").Set(id, record);
    }
    // Draws a token once and keeps it in the records, so it stays the same across restarts until
    // the app unregisters.
    void DrawToken() {
        if (books.IsAllowed() && books.Text("token").empty())
            books.Set("token", ToText(Uuid::Random()));
    }
    // Ends a permission request on every path. The token is drawn before the message goes out, so
    // a game that asks for it on hearing `Allowed` already gets one. The context must have been
    // set by open().
    void Finish() {
        DrawToken();
        const auto status =
            books.IsAllowed() ? NotificationsPermissionStatus::Allowed : NotificationsPermissionStatus::Denied;
        context->sendMessage(
            "OnEventReceived",
            Json::Stringify(Dictionary{{"Event", PermissionRequestFinalized},
                                       {"Data", Json::Stringify(Dictionary{{"Status", int32_t(status)}})}}));
    }

    // Refers to the same process-wide records that NotificationShade and ShadeKeeper use, so a
    // change made here is seen there at once.
    ShadeBooks &books = shadeBooks.Get();
    std::shared_ptr<Kelvane::PluginCore::IHostsidePluginContext> context;
};
DESCRIBED_TYPE(NotificationPlugin, IHostsideNotificationManager::ClassName)

}
