#pragma once

#include "Hostside/Canvas/RectTransform.h"
#include "Hostside/Frames/Console.h"
#include "Hostside/Scene/Component.h"

#include <memory>

namespace Hostside {
class Button;
class Image;
class Label;
}

namespace Tarrowby {

// Shows testers on the screen that something went wrong: a button counts errors and warnings, large at first. A click
// puts it away, a long press opens the list.
class ScriptErrorDebugGUI final : public Component {
public:
    static constexpr float kAutoHideDuration = 8;
    static constexpr float kLongPressDuration = 0.5f;
    // How many seconds the button takes to shrink to its normal size.
    static constexpr float kButtonShowScaleDuration = 3;
    static constexpr float kButtonSize = 80;
    static constexpr int kLogEntriesToKeep = 50;

    struct LogEntry {
        ConsoleKind Type;
        std::string Condition;
        std::string StackTrace;
    };

    // Starts to record the log. Called before the first scene, to miss nothing. If the debug tools are disabled,
    // recording ends once the app is initialised.
    static void AttachLogListener();
    // Does nothing while the debug tools are disabled.
    static void ShowDebugWidget();

    static void Describe(TypeDescription<ScriptErrorDebugGUI> type);

protected:
    void OnCreated() override;
    void OnUpdate() override;

private:
    struct Log;
    // The recorded log; null while nothing is recorded.
    static std::unique_ptr<Log> &KeptLog();
    static void OnLogMessageReceived(const ConsoleEntry &entry);

    void ShowButton(const Log &log);
    void OnRepeatButtonDone(bool didLongPress);
    void DrawLogViewer(const Log &log);
    void Clear();
    void CloseConsole();
    void CopyLogs() const;
    void OnInput();

    Ref<Button> button;
    Ref<Image> buttonBG;
    Ref<Label> counter;
    Ref<SceneObject> logViewer;
    Ref<Transform> entries;
    Ref<SceneObject> entryTemplate;

    bool isButtonDown = false;
    float buttonPressedTime = 0;
    // The log's version when its entries were listed.
    int listedVersion = -1;
};

}
