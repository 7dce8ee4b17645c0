/*
 * Collects warnings and errors from the console and shows them in the game. A log kept for the
 * whole process receives the entries, while the component reads it at each update and shows either
 * a button with a counter, the viewer or nothing. A short press dismisses the button and a long
 * one opens the viewer. A version number in the log tells the viewer when to list its entries
 * again. Once the log is dropped, the methods that use it do nothing.
 */
#include "Game/Debug/ScriptErrorConsole.h"

#include "Game/Debug/CircularArrayBuffer.h"
#include "Game/Debug/IDebugService.h"
#include "Game/Debug/ScriptErrorDebugWidget.h"

#include "Engine/Services/Launch/RootProjectContext.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Foundation/ProcessState.h"
#include "Hostside/Canvas/Selectable.h"
#include "Hostside/Device/Device.h"
#include "Hostside/Frames/FrameLoop.h"
#include "Hostside/Frames/FrameTime.h"
#include "Hostside/Scene/Instantiate.h"
#include "Hostside/Text/Label.h"
#include "Hostside/Window/Input.h"

namespace Tarrowby {

// --- Collecting log entries ---

struct ScriptErrorDebugGUI::Log {
    // The handler is attached for exactly as long as this object lives, so dropping the log also
    // ends the listening.
    Log() : listener(Console::AddHandler(&ScriptErrorDebugGUI::OnLogMessageReceived)) {}
    ~Log() { Console::RemoveHandler(listener); }

    int Count() const { return errorsSinceLastShown + warningsSinceLastShown; }
    void ResetCounters() { errorsSinceLastShown = warningsSinceLastShown = 0; }

    CircularArrayBuffer<LogEntry> logEntryBuffer{kLogEntriesToKeep};
    // Rises when an entry is added or the log is cleared, so that the viewer can tell whether its
    // list is out of date.
    int version = 0;
    int errorsSinceLastShown = 0;
    int warningsSinceLastShown = 0;
    float lastLogTime = 0;
    bool isDisplayingLogViewer = false;

private:
    const Connection listener;
};

// Null while nothing is being collected, so callers have to check before they use it.
std::unique_ptr<ScriptErrorDebugGUI::Log> &ScriptErrorDebugGUI::KeptLog() {
    static constinit ProcessWide<std::unique_ptr<Log>> log;
    return log.Get();
}

void ScriptErrorDebugGUI::AttachLogListener() {
    // A log that exists is kept, so further components don't attach a second listener.
    if (KeptLog())
        return;
    KeptLog() = std::make_unique<Log>();
    // Collecting starts before it is known whether debugging is enabled, so that errors during
    // launch are caught. If it turns out to be disabled, the log is dropped again.
    Norvex::RootProjectContext::OnAppInitialized().Add([] {
        const Norvex::ServiceRef<IDebugService> debug;
        if (!debug || !debug->Enabled())
            KeptLog() = nullptr;
    });
}

// Called on the thread that writes the entry. Those of other threads are left out, since the log belongs to the main
// thread.
void ScriptErrorDebugGUI::OnLogMessageReceived(const ConsoleEntry &entry) {
    // The thread is tested first, and the short circuit keeps other threads from touching the
    // shared log. Plain log entries are ignored.
    if (!entry.isFromMainThread || entry.kind == ConsoleKind::Log || !KeptLog() ||
        !ScriptErrorDebugWidget::ShouldDisplayWidgetOnError())
        return;
    Log &log = *KeptLog();
    // Whatever isn't a warning counts as an error here, as plain entries were sorted out above.
    ++(entry.kind == ConsoleKind::Warning ? log.warningsSinceLastShown : log.errorsSinceLastShown);
    log.logEntryBuffer.Add({entry.kind, entry.text, entry.stackTrace});
    log.lastLogTime = FrameTime::SinceStart();
    ++log.version;
}

// --- Showing log entries ---

void ScriptErrorDebugGUI::OnCreated() {
    AttachLogListener();
    // A completed click counts as a short press; long ones are noticed in ShowButton while the
    // button is still held.
    button->Clicked.Add({this, [this] { OnRepeatButtonDone(false); }});
    FrameLoop::Current().AddStep(FramePhase::Input, Delegate(this, &ScriptErrorDebugGUI::OnInput));
}

void ScriptErrorDebugGUI::ShowDebugWidget() {
    if (Log *log = KeptLog().get())
        log->isDisplayingLogViewer = true;
}

void ScriptErrorDebugGUI::OnUpdate() {
    Log *log = KeptLog().get();
    if (!log)
        return;
    // After a quiet spell the counters return to 0, which hides the button. The entries themselves
    // stay in the buffer for the viewer.
    if (FrameTime::SinceStart() - log->lastLogTime > kAutoHideDuration)
        log->ResetCounters();
    // The open viewer takes precedence, so the button and the viewer are never active together.
    const bool isNotifying = !log->isDisplayingLogViewer && log->Count() > 0;
    button->Host()->SetActive(isNotifying);
    logViewer->SetActive(log->isDisplayingLogViewer);
    if (isNotifying)
        ShowButton(*log);
    else if (log->isDisplayingLogViewer)
        DrawLogViewer(*log);
}

void ScriptErrorDebugGUI::ShowButton(const Log &log) {
    const float now = FrameTime::SinceStart();
    const float elapsed = std::max(now - log.lastLogTime, 0.1f);
    // The button starts large and shrinks to its normal size after each new entry. When half of
    // kButtonShowScaleDuration has passed, the fraction 0.5 gives twice kButtonSize; a quarter
    // would give four times, which is cut to three. From the full duration on it stays at
    // kButtonSize. The floor of 0.1 seconds above keeps the divisor from being 0.
    const float side =
        std::clamp(kButtonSize / std::min(elapsed / kButtonShowScaleDuration, 1.0f), kButtonSize, kButtonSize * 3);
    static_cast<RectTransform *>(button->GetTransform())->SetSizeDelta({side, side});

    const bool isPressed = button->State() == SelectionState::Pressed;
    const bool hasErrors = log.errorsSinceLastShown > 0;
    buttonBG->SetColor(isPressed   ? Color(0.5f, 0.5f, 0.5f)
                       : hasErrors ? Color(1, 0, 0)
                                   : Color(1, 0.92156863f, 0.015686275f));
    counter->SetColor(hasErrors ? Color::White : Color::Black);
    counter->SetText(ToText(log.Count()));

    // The exchange is true just in the first frame of a press, which notes the time. Later frames
    // of the same press compare against it.
    if (isPressed && !std::exchange(isButtonDown, true))
        buttonPressedTime = now;
    else if (isPressed && now - buttonPressedTime > kLongPressDuration)
        OnRepeatButtonDone(true);
    // Noting the release here lets the next press start its timing anew.
    isButtonDown = isPressed;
}

void ScriptErrorDebugGUI::OnRepeatButtonDone(bool didLongPress) {
    isButtonDown = false;
    if (Log *log = KeptLog().get()) {
        // Both kinds of press reset the counters, so the button goes away at the next update
        // unless new entries arrive.
        log->ResetCounters();
        log->isDisplayingLogViewer = didLongPress;
    }
}

// If the log has changed, lists its entries anew, oldest first.
void ScriptErrorDebugGUI::DrawLogViewer(const Log &log) {
    // The exchange stores the new version and returns the one listed before. If they are equal,
    // the lines are up to date and needn't be created again.
    if (std::exchange(listedVersion, log.version) == log.version)
        return;
    // Goes through a copy of the children, since destroying a line may change the list being
    // walked.
    for (Transform *line : std::vector(entries->Children().begin(), entries->Children().end()))
        Destroy(line->Host());
    // A line shows the message alone; the stack traces appear in the text made by CopyLogs.
    for (const LogEntry &entry : log.logEntryBuffer.FetchItems())
        Instantiate(entryTemplate, entries.Get())->GetComponentInChildren<Label>(true)->SetText(entry.Condition);
}

void ScriptErrorDebugGUI::CloseConsole() {
    if (Log *log = KeptLog().get())
        log->isDisplayingLogViewer = false;
}

void ScriptErrorDebugGUI::Clear() {
    if (Log *log = KeptLog().get()) {
        log->logEntryBuffer.Clear();
        // Counts as a change, so that the viewer removes its old lines when it is next drawn.
        ++log->version;
    }
    CloseConsole();
}

void ScriptErrorDebugGUI::CopyLogs() const {
    const Log *log = KeptLog().get();
    if (!log)
        return;
    std::string text;
    // Each entry contributes its message, its stack trace and a dashed line that separates it from
    // the next.
    for (const LogEntry &entry : log->logEntryBuffer.FetchItems())
        text += entry.Condition + "\n" + entry.StackTrace + "\n---------------------\n";
    Device::SetClipboard(text);
}

// Takes the escape key before the menus below hear of it.
void ScriptErrorDebugGUI::OnInput() {
    // Take comes last, so the key is left to others unless the viewer is open and this component
    // is active.
    if (KeptLog() && KeptLog()->isDisplayingLogViewer && IsActiveAndEnabled() && Input::Take(KeyCode::Escape))
        CloseConsole();
}

void ScriptErrorDebugGUI::Describe(TypeDescription<ScriptErrorDebugGUI> type) {
    using Self = ScriptErrorDebugGUI;
    type.Base<Component>()
        .Fields<&Self::button, &Self::buttonBG, &Self::counter, &Self::logViewer, &Self::entries,
                &Self::entryTemplate>()
        .Method<&Self::Clear>("Clear")
        .Method<&Self::CloseConsole>("CloseConsole")
        .Method<&Self::CopyLogs>("CopyLogs");
}
DESCRIBED_TYPE(ScriptErrorDebugGUI, "Tarrowby.ScriptErrorDebugGUI")

}
