// Takes any JSON as a server's description of a popup. The popup must be shown, or report an error and leave nothing on
// the screen.

#include "../RecordedLog.h"
#include "Foundation/Fuzzing.h"
#include "Foundation/Json.h"
#include "Foundation/ProcessState.h"
#include "GameServices/crm/v3/actions/DisplayableActionHelper.h"
#include "GameServices/crm/v3/popup/DefaultCustomerRelationshipPopup.h"
#include "Hostside/Device/Folders.h"
#include "Hostside/Frames/Console.h"
#include "Hostside/Frames/FrameLoop.h"
#include "Hostside/Scene/SceneObject.h"
#include "Hostside/Window/Screen.h"

#include <unistd.h>

using namespace gs::crm::v3;

namespace {

// Hands each path back unchanged and loads nothing, so whatever paths the description names reach
// the popup unresolved.
struct PlainAssets final : AssetManager {
    void LoadAssets(const std::vector<std::string> &) override {}
    gs::OptionalText resolvePath(const gs::OptionalText &path) override { return path; }
};

// Loads the popup and waits for OnReady or OnLoadError, whichever comes first. A popup that gives
// neither answer within 200 frames of 20 ms, four seconds in all, counts as not ready and is
// dropped without a failure.
void Play(const Dictionary &description) {
    PlainAssets assets;
    int answers = 0;
    popup::DefaultCustomerRelationshipPopup popup(
        "fuzz", description, std::make_shared<actions::DisplayableActionHelper>(assets), Dictionary());
    bool isReady = false;
    popup.OnReady.Add([&] { isReady = true, ++answers; });
    popup.OnLoadError.Add([&](const std::exception_ptr &) { ++answers; });
    popup.Load();
    for (int frame = 0; frame < 200 && answers == 0; ++frame)
        FrameLoop::Current().Step(TimeSpan::FromMilliseconds(20));
    if (!isReady)
        return;
    try {
        popup.Open(true);
    } catch (const Error &) {
        FrameLoop::Current().Step(TimeSpan::FromMilliseconds(20));
        // The name ends in the id that was given to the popup's constructor. The lookup comes one
        // frame after the failed Open, so objects that go away at the end of a frame are not
        // counted.
        return Expect(!SceneObject::Find("CRMCanvas-fuzz"));
    }
    for (int frame = 0; frame < 5; ++frame) {
        // Even frames are 300 by 400 and odd ones 400 by 300, so the open popup has to lay itself
        // out anew for both orientations.
        Screen::SetSize(frame % 2 ? Vector2Int(400, 300) : Vector2Int(300, 400));
        FrameLoop::Current().Step(TimeSpan::FromMilliseconds(600));
    }
    popup.Close();
}

}

extern "C" int LLVMFuzzerTestOneInput(const uint8_t *data, size_t size) {
    const auto folder = std::filesystem::temp_directory_path() / ("PopupDescriptions" + ToText(getpid()));
    Folders::SetRoot(folder);
    // Logged errors are allowed, uncaught exceptions are not.
    const gs::RecordedLog log;
    Console::AddHandler([](const ConsoleEntry &entry) { Expect(entry.kind != ConsoleKind::Exception); });
    try {
        const Value description = Json::Parse(ByteView(data, size).Text());
        // JSON that is valid but no dictionary, such as a list or a number, is played as a null
        // description.
        Play(description.IsDictionary() ? description.AsDictionary() : nullptr);
    } catch (const Error &) {
        // Errors are allowed here: the game drops the popup's action after one, too.
    }
    // The popup is gone by now. This step runs what it left behind while the console handler is
    // still there to notice an exception.
    FrameLoop::Current().Step(TimeSpan::FromSeconds(5));
    ResetProcessState();
    std::filesystem::remove_all(folder);
    return 0;
}
