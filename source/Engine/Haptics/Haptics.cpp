/*
 * Passes vibrations on to the native plug-in, which is looked up by its class name and shared by
 * the whole process. Where it isn't found, Plugin() is null and the calls that need it do nothing.
 */
#include "Engine/Haptics/Haptics.h"

#include "Engine/Services/Services.h"
#include "Foundation/ProcessState.h"
#include "Hostside/Device/Device.h"

namespace Norvex {

namespace {

struct OpenedPlugin {
    OpenedPlugin() {
        if (const Type *type = Type::Find(IVibrationPlugin::ClassName))
            plugin = Services::Container().CreateInstance(*type).As<IVibrationPlugin>();
    }

    std::shared_ptr<IVibrationPlugin> plugin;
};
constinit ProcessWide<OpenedPlugin> opened;

IVibrationPlugin *Plugin() { return opened.Get().plugin.get(); }

}

bool Haptics::SupportsHaptics() { return Plugin() && Plugin()->hasVibrator(); }

HapticId Haptics::PreloadAhapFile(const std::string &path) {
    // A failed load gives -1, which equals HapticId::None, so callers need one test for both
    // cases.
    return Plugin() ? HapticId{Plugin()->preloadAhapFile(path)} : HapticId::None;
}

void Haptics::PlayPreloadedAhapFile(HapticId id) {
    if (Plugin())
        Plugin()->playPreloadedAhapFile(id.Value);
}

void Haptics::Vibrate(int64_t milliseconds) {
    if (Plugin())
        Plugin()->vibrate(milliseconds);
}

void Haptics::Vibrate(std::span<const int64_t> pattern, int32_t repeat) {
    if (Plugin())
        Plugin()->vibrate(pattern, repeat);
}

// Goes through Device, so it doesn't depend on the plug-in.
void Haptics::FallbackVibrate() { Device::Vibrate(TimeSpan::FromSeconds(0.5)); }

void Haptics::FallbackVibrateNope() {
    // Rests 0 ms, buzzes 50, rests 50 and buzzes 50: two short buzzes, played once.
    constexpr int64_t twice[] = {0, 50, 50, 50};
    Vibrate(twice, -1);
}

}
