/*
 * Provides debug tools for the player's state, the app and the device, partly as rows of the debug
 * menu's general page and partly as separate canvas tools. Both places share the small static
 * functions and the state editor, which reads its fields when a button is pressed, changes the
 * client's state by path and then calls the client's Update. The session list is a part of its own
 * that is rebuilt after edits and when the menu opens.
 */
#include "Game/Debug/AppActions.h"
#include "Game/Debug/IDebugService.h"
#include "Game/Debug/SafeAreaDebugWidget.h"
#include "Game/Debug/StateViewPopup.h"
#include "Game/Events/SocialEvents.h"
#include "Game/Inbox/IInboxManager.h"
#include "Game/Player/Records/Inbox.h"
#include "Game/Player/Sessions/SessionData.h"
#include "Game/Player/Tutorials.h"
#include "Game/Player/User.h"
#include "Game/UI/DebugTools/AbstractDebugMenuWidget.h"

#include "CommonSdk/Data/Data.h"
#include "Engine/LiveEvents/Pvp/IPVPController.h"
#include "Engine/LiveEvents/Quests/QuestStateController.h"
#include "Engine/Native/CrashReporter.h"
#include "Engine/Native/IconSwapper.h"
#include "Engine/Services/EngineEvents.h"
#include "Engine/Services/EventService.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Engine/Utilities/NativeUtils.h"
#include "Foundation/ProcessState.h"
#include "Foundation/Text.h"
#include "GameServices/Client.h"
#include "Hostside/Bundles/AssetBundle.h"
#include "Hostside/Bundles/BundleCache.h"
#include "Hostside/Device/Folders.h"
#include "Hostside/Device/Platform.h"
#include "Hostside/Device/SystemMemory.h"
#include "Hostside/Frames/Console.h"
#include "Hostside/Scene/Stage.h"

namespace Tarrowby {

using namespace Norvex;
using Kelvane::CommonSdk::Data;
using Kelvane::CommonSdk::JSON;

// --- The state tree ---

// The value that the tester has typed. A text of another type is an error.
static Value ValueOf(const std::string &text, const std::string &type) {
    if (type == "Integer")
        return Parse<int32_t>(text);
    if (type == "Double")
        return Parse<double>(text);
    if (type == "String")
        return text;
    if (type == "List")
        return JSON::Parse<List>(text);
    // Reached for "Dictionary", the one choice in the editor that isn't tested above.
    return JSON::Parse<Dictionary>(text);
}

// The caller decides how the state is shown: view gets it as JSON text, and afterView tells what
// the menu does once the button has run.
static void AddStateEditor(const DebugForm &page, const std::function<void(const std::string &state)> &view,
                           AfterEdit afterView = AfterEdit::Nothing) {
    const DebugRow path = page.Field("State Path", {.name = "statePathTF"});
    const DebugRow value = page.Field("State Value", {.name = "stateValueTF"});
    const DebugRow type = page.Choice(
        "Type", std::vector<std::string>{"Integer", "Double", "String", "List", "Dictionary"}, {.name = "stateTypeDD"});
    const DebugForm buttons = page.Row();
    buttons.Button("Set",
                   [=] {
                       // The callback holds copies of the rows, since it runs long after this
                       // function has returned, and reads their texts at the click. Trim serves
                       // this test alone: the path and value are passed on with their spaces. A
                       // blank value is ignored even for the type String.
                       if (Trim(path.Text()).empty() || Trim(value.Text()).empty())
                           return;
                       // The value is parsed before Data::Set is entered, so a text that makes the
                       // parser throw leaves the state unchanged and skips the update.
                       Data::Set(Services::Client()->State(), path.Text(), ValueOf(value.Text(), type.Text()));
                       Services::Client()->Update();
                   },
                   {.name = "stateSetBtn"});
    buttons.Button("Delete",
                   [=] {
                       // A blank path does nothing, so a stray click can't send an empty path to
                       // Data::Del.
                       if (Trim(path.Text()).empty())
                           return;
                       Data::Del(Services::Client()->State(), path.Text());
                       Services::Client()->Update();
                   },
                   {.name = "stateDeleteBtn"});
    buttons.Button("View", [view] { view(JSON::Stringify(Services::Client()->State(), true)); },
                   {.name = "stateViewBtn", .then = afterView});
}

// Shows the state in a popup of the game. The canvas closes, since it would cover the popup.
CANVAS_TOOL(StatePathSetterWidget) {
    AddStateEditor(
        page,
        [](const std::string &state) {
            const auto config = std::make_shared<StateViewerPopupConfig>();
            config->title = "State viewer";
            config->mainText = state;
            config->Priority = PopupPriority::High;
            // Shown at once with high priority, and the config is filled in before that.
            Services::Popup()->DisplayImmediate(config);
        },
        AfterEdit::Close);
}

static void SyncState() { Services::Client()->Update(); }

static void ResetState() {
    // Without a debug service the button has no effect.
    if (auto *const debug = FindFeature<IDebugService>())
        debug->DoGsReset();
}

CANVAS_TOOL(SyncGSStateWidget) { page.Button("Sync State", &SyncState); }
CANVAS_TOOL(ResetStateData) { page.Button("Reset State and Quit", &ResetState); }

// --- The general tools ---

static void CheckQuests() {
    // The two controllers are looked up separately, so that a missing one doesn't keep the other
    // from being updated.
    if (auto *const quests = FindFeature<QuestStateController>())
        quests->Check();
    if (auto *const competitions = FindFeature<IPVPController>())
        competitions->UpdateScore();
}

static void DeleteBundleCache() {
    // Bundles are unloaded before their files are deleted, so that none is still in use. The game
    // quits last, because it would otherwise run on without the bundles it had loaded.
    AssetBundle::UnloadAll(true);
    Caching::ClearCache();
    remove_all(Folders::PersistentData() / "AssetBundles");
    Stage::Current().AskToQuit();
}

// Takes as much memory as two textures of 8192 by 8192 pixels with floating-point colours. It is freed when the system
// runs low on memory.
static void FillMemory() {
    // The factor 4 / 3 is the share that mipmaps add. It is applied from left to right, since 4 /
    // 3 on its own would be 1 in integers. With a Color of 16 bytes this gives 89,478,485 * 16 =
    // 1,431,655,760 bytes, and two of them make the 2.9 GB of the button's caption.
    constexpr size_t size = size_t(8192) * 8192 * 4 / 3 * sizeof(Color);
    struct Waste : Target {
        Waste() {
            SystemMemory::Current().OnLowMemory.Add({this, [this] { blocks.clear(); }});
        }
        std::vector<std::vector<std::byte>> blocks;
    };
    // One object for the whole process owns the blocks, so they outlive this call. Pressing the
    // button again adds two more to those still held.
    static constinit ProcessWide<Waste> waste;
    // Each block is built as a vector of that many zeroed bytes, so the memory is really written
    // to and not merely reserved.
    for (int texture = 0; texture < 2; ++texture)
        waste.Get().blocks.emplace_back(size);
}

static void ClearInbox(IInboxManager &inbox) {
    // Walks a copy of the list, since deleting a message may change the one that the inbox holds.
    for (const Message &message : std::vector(inbox.Messages()))
        inbox.DeleteMessage(message);
    inbox.GetLocalMessages();
    // Sent after the deletions, so that listeners read the inbox as it is now.
    Services::Event()->Dispatch<InboxUpdateEvent>();
}

static void AddAppIcons(const DebugForm &box) {
    box.Root()->SetName("altAppIconBox");
    box.Button("Log Enabled Icon", [] { Console::Warning("Current Icon: " + IconSwapper::GetEnabledIcon()); });
    box.Button("Use the Default Icon", [] { IconSwapper::SwapIcon(""); });
    for (int number = 1; number <= 5; ++number) {
        // Gives alternate_icon_1 to alternate_icon_5. The callback keeps its own copy of the name,
        // which ends with this round of the loop.
        const std::string icon = Format("alternate_icon_{0}", number);
        box.Button("Use " + icon, [icon] { IconSwapper::SwapIcon(icon); });
    }
}

// The debug menu's general page: tools for the player, the app and the device.
class DefaultWidget final : public AbstractDebugMenuWidget {
public:
    void BindOrGenerateUI(DebugForm &page) override;

    static void Describe(TypeDescription<DefaultWidget> type) {
        type.Base<AbstractDebugMenuWidget>().Mark(DebugMenuWidgetAttribute{"Default"});
    }

private:
    std::string PauseCaption() const { return Format("Application Paused: {0}", appPaused); }
    void OnClickAppPlaying();

    // Kept in the widget and not in the row, so that a page built anew starts with the right
    // caption.
    bool appPaused = false;
    DebugRow appPlayingBtn;
};
DESCRIBED_TYPE(DefaultWidget, "Tarrowby.DefaultWidget")

void DefaultWidget::OnClickAppPlaying() {
    // Flipped first, because both the caption and the pretended pause below use the new value.
    appPaused = !appPaused;
    appPlayingBtn.Show(PauseCaption());
    PretendPause(appPaused);
}

void DefaultWidget::BindOrGenerateUI(DebugForm &page) {
    const DebugForm player = page.AddChildBox("Player");
    player.Button("Check Quests and Scores", &CheckQuests, {.name = "questStateControllerCheckBtn"});
    player.Button("New Device Identifier", &RenewDeviceIdentifier, {.name = "resetOstrelBtn"});
    player.Button("Reset State and Quit", &ResetState, {.name = "gsResetBtn"});
    player.Button("Sync State", &SyncState, {.name = "gsSyncBtn"});
    player.Button("Log In to or out of the Social Network", &ToggleSocialLogin, {.name = "toggleFbConnectBtn"});
    // The row is bound to the inbox manager, which is handed to ClearInbox as its argument.
    player.First<IInboxManager>().Button("Clear Inbox", &ClearInbox, {.name = "inboxClearBtn"});

    const DebugForm state = page.AddChildBox("State");
    // Here the text opens in a popup of the debug page itself, so the menu can stay open and
    // afterView keeps its default.
    AddStateEditor(state, [page](const std::string &text) { page.ShowModalScrollableTextPopup("State", text); });

    const DebugForm app = page.AddChildBox("App");
    // The row is kept, so that a click can change its caption without rebuilding the page.
    appPlayingBtn = app.Button(PauseCaption(), [this] { OnClickAppPlaying(); }, {.name = "appPlayingBtn"});
    app.Choice("Language", &LocaleTexts, &CurrentLocaleText, &ChangeLocale, {.name = "languageDD"});
    const DebugRow clipboard = app.Field("Clipboard", {.name = "clipboardTF"});
    app.Button("Read the Clipboard", [clipboard] { clipboard.Show(NativeUtils::GetClipboardContents()); },
               {.name = "getClipboardBtn"});

    const DebugForm device = page.AddChildBox("Device");
    device.Button("Outline the Safe Area", &SafeAreaDebugWidget::ToggleSafeArea, {.name = "showSafeArea"});
    device.Field("Memory in MB", &NativeUtils::GetMemoryUsage, {.name = "memoryUsageTF"});
    device.Button("Fill 2.9 GB of Memory", &FillMemory, {.name = "mallocLeakBtn"});
    device.Button("Delete Downloaded Bundles and Quit", &DeleteBundleCache, {.name = "deleteBundleCacheBtn"});
    device.Button("Crash", &FirebaseCrashlytics::Crash, {.name = "crashGameBtn"});
    // The icon buttons are added on mobile platforms alone.
    if (Platform::IsMobile)
        AddAppIcons(page.AddChildBox("App Icon"));
}

// --- Records of the player, for the canvas ---

CANVAS_TOOL(TutorialResetButton) { page.First<Tutorials>().Button("Clear Tutorial Progress", &Tutorials::Reset); }

// Edits the records of the sessions, the newest first.
CANVAS_TOOL(SessionDataDebugWidget) {
    // The rows below are bound to SessionData, which the edit callbacks receive as an argument.
    const auto tracked = page.First<SessionData>();
    const DebugRow wins = tracked.Field("Wins");
    const DebugRow seconds = tracked.Field("Seconds");
    // Names the part that is rebuilt after a button is pressed. It must match the name given to
    // page.Part below, or the list would go stale.
    const DebugRowOptions shows{.refreshes = {"sessions"}};
    tracked.Button(
        "Add Session",
        [=](SessionData &sessions) {
            const auto count = TryParse<int32_t>(wins.Text()), duration = TryParse<int32_t>(seconds.Text());
            // Both texts must be whole numbers. With "3" and "120" a session of 3 wins and 120
            // seconds is added; with "3" and an empty field nothing is. The fields are emptied in
            // either case.
            if (count && duration)
                sessions.AddNewSession({*count, *duration});
            wins.Show("");
            seconds.Show("");
        },
        shows);
    const auto removals = tracked.Row();
    removals.Button("Remove Last", &SessionData::RemoveLastSession, shows);
    removals.Button("Clear All", &SessionData::RemoveAllSessions, shows);
    const DebugPart list = page.Part(
        [](const DebugForm &rows) {
            // Looked up at each rebuild instead of being captured. Without session data the list
            // is simply empty.
            const auto *const sessions = FindFeature<SessionData>();
            for (const SessionStats &session :
                 sessions ? sessions->GetSessions(true, false) : std::vector<SessionStats>()) {
                const DebugForm row = rows.Row();
                // The callbacks capture the session and not its place in the list, so adding or
                // removing others can't shift an edit to the wrong one.
                row.Number(
                    "Wins", [session] { return session.Wins(); }, [session](int32_t count) { session.SetWins(count); });
                row.Number(
                    "Seconds", [session] { return session.DurationInSeconds(); },
                    [session](int32_t duration) { session.SetDurationInSeconds(duration); });
            }
        },
        "sessions");
    // Play may have added sessions while the menu was closed, so the list is rebuilt whenever it
    // opens.
    page.On<DebugMenuOpen>(Action([list] { list.Rebuild(); }));
}

}
