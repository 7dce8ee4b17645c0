#include "Foundation/Files.h"
#include "Foundation/Format.h"

#include <gmock/gmock.h>

namespace Tarrowby {
namespace {

// The popups of small games wait until their animation clips call them. Without such a call, the player would have to
// wait for the popup's timeout.
TEST(SmallGameClips, TellWhatTheirPopupsWaitFor) {
    const struct {
        const char *file;
        std::vector<const char *> calls;
    } cases[] = {
        {"cupcakes/Place", {"OnAnimationComplete"}},
        {"cupcakes/Box", {"OnShowComplete"}},
        {"cupcakes/Grandfather", {"OnAnimationComplete"}},
        {"cupcakes/Main", {"OnSlideInComplete", "OnSlideOutComplete"}},
        {"waffle-draw/Main", {"RelayEvent", "OnCardSwapAnimComplete"}},
        {"waffle-draw/Crier", {"RelayEvent"}},
        {"waffle-draw/Drawing", {"PlayDrawingTween"}},
        {"captains-chests/Main",
         {"OnRepairOrNot", "EvaluateSinkComplete", "OnSinkComplete", "OnCloudsResetComplete", "OnMinimizeComplete"}},
    };
    for (const auto &[file, calls] : cases)
        for (const char *call : calls)
            EXPECT_THAT(ReadFile(Format("content/events/{0}.json", file)),
                        testing::HasSubstr(Format("\"call\": \"{0}\"", call)))
                << file;
}

}
}
