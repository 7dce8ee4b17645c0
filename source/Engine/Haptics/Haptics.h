#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>

namespace Norvex {

// The plug-in's handle of a vibration pattern that it has loaded.
struct HapticId {
    static const HapticId None;

    int32_t Value = -1;

    bool operator==(const HapticId &) const = default;
};
inline constexpr HapticId HapticId::None{};

// The native side of vibrations, created by FindPlugin. A program without this plug-in cannot vibrate.
class IVibrationPlugin {
public:
    static constexpr std::string_view ClassName = "com.kelvane.Vibration";

    virtual ~IVibrationPlugin() = default;
    virtual bool hasVibrator() = 0;
    // Returns the id for playPreloadedAhapFile, or -1 if the file cannot be loaded.
    virtual int32_t preloadAhapFile(const std::string &path) = 0;
    virtual void playPreloadedAhapFile(int32_t id) = 0;
    virtual void vibrate(int64_t milliseconds) = 0;
    virtual void vibrate(std::span<const int64_t> pattern, int32_t repeat) = 0;
};

// The phone's vibrator, regardless of the player's settings. The game uses the VibrationService instead.
class Haptics {
public:
    static bool SupportsHaptics();
    static HapticId PreloadAhapFile(const std::string &path);
    static void PlayPreloadedAhapFile(HapticId id);
    static void Vibrate(int64_t milliseconds);
    // Milliseconds of rest and of buzzing in turn, repeated from the index `repeat` on; -1 plays them once.
    static void Vibrate(std::span<const int64_t> pattern, int32_t repeat);

    static void FallbackVibrate();
    static void FallbackVibratePop() { Vibrate(50); }
    static void FallbackVibratePeek() { Vibrate(100); }
    static void FallbackVibrateNope();
};

}

template <>
struct std::hash<Norvex::HapticId> {
    size_t operator()(Norvex::HapticId id) const noexcept { return std::hash<int32_t>()(id.Value); }
};
