/*
 * Turns the game's vibration calls into lines of text in one process-wide list, which tests can
 * read. The plug-in asks that shared state whether a vibrator is present, and keeps the preloaded
 * file names itself. Both ways to vibrate, by file and by pattern, end in Record.
 */
#include "StandIns/Phone/Vibrator.h"

#include "Engine/Haptics/Haptics.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Foundation/ProcessState.h"
#include "Hostside/Device/ContentFolder.h"

#include <filesystem>

namespace StandIns {

static constinit ProcessWide<Vibrator> theVibrator;

Vibrator &Vibrator::Current() { return theVibrator.Get(); }

class VibrationPlugin final : public Norvex::IVibrationPlugin {
public:
    bool hasVibrator() override { return Vibrator::Current().isPresent; }

    int32_t preloadAhapFile(const std::string &path) override {
        std::error_code ignored;
        // A name with a slash is refused, so files in subfolders can't be loaded. With the error
        // code, a failed lookup gives false and doesn't throw.
        if (path.find('/') != path.npos ||
            !std::filesystem::is_regular_file(ContentFolder() / "vibrations" / path, ignored))
            return -1;
        patterns.push_back(path);
        return int32_t(patterns.size()) - 1;
    }
    void playPreloadedAhapFile(int32_t id) override {
        // A negative id, such as the -1 of a failed preload, becomes a huge size_t and is ignored
        // here.
        if (size_t(id) < patterns.size())
            Record(patterns[id]);
    }

    void vibrate(int64_t milliseconds) override { vibrate({&milliseconds, 1}, -1); }
    void vibrate(std::span<const int64_t> pattern, int32_t repeat) override {
        std::string call;
        for (const int64_t milliseconds : pattern)
            call += Format("{0} ", milliseconds);
        // The pattern {0, 50} with repeat 0 gives "0 50 ms, again from 0".
        Record(call + (repeat < 0 ? "ms" : Format("ms, again from {0}", repeat)));
    }

    static void Describe(TypeDescription<VibrationPlugin> type) { type.Interface<IVibrationPlugin>(); }

private:
    static void Record(const std::string &call) {
        std::vector<std::string> &calls = Vibrator::Current().calls;
        if (calls.size() == Vibrator::MostCallsKept)
            calls.erase(calls.begin());
        calls.push_back(call);
    }

    std::vector<std::string> patterns;
};
DESCRIBED_TYPE(VibrationPlugin, Norvex::IVibrationPlugin::ClassName)

}
