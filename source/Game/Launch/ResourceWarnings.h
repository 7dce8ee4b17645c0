#pragma once

#include "Engine/Services/Bootable.h"

// What the game does when the device runs short of memory or disk space.
namespace Tarrowby {

// Writes the system's warnings into the log, but not too often.
class LowMemoryEventHandler final : public Norvex::AbstractBootableObject {
public:
    void Initialize() override;
    static std::string GenerateLog();

    static void Describe(TypeDescription<LowMemoryEventHandler> type);

protected:
    void OnEnabled() override;

private:
    void OnLowMemory();

    // In seconds.
    int32_t coolDown = 180;
    bool isInitialized = false;
    // A warning that came before there was a log.
    std::string initialWarning;
    int64_t lastLog = 0;
};

// Tells the player that the disk is full, once for each shortage. It must not start before the app is initialised: a
// popup that opens sooner cannot be answered.
class LowStorageEventHandler final : public Norvex::AbstractBootableObject {
public:
    void Initialize() override;

    static void Describe(TypeDescription<LowStorageEventHandler> type);

private:
    void OnStorageLow();
    void OnStorageAvailable() { lowStoragePopupShown = false; }
    void OnMessageGone();

    bool lowStoragePopupShown = false;
    // Whether the screen has changed since the message about the full disk was made.
    bool hasScreenChanged = false;
};

}
