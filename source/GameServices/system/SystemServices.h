#pragma once

#include "Foundation/Signal.h"

#include <filesystem>
#include <vector>

namespace gs::system {

// The client's window onto the device and the app's life.
class SystemServices {
public:
    virtual ~SystemServices() = default;

    virtual std::filesystem::path PersistentDataPath() const = 0;
    // Where older installations kept their data.
    virtual std::vector<std::filesystem::path> AlternativePersistentDataPaths() const { return {}; }
    virtual bool CanStoreFiles() const { return true; }

    // On the main thread.
    Signal<SystemServices> OnForeground;
    Signal<SystemServices> OnBackground;
    Signal<SystemServices> OnQuit;

protected:
    // For those who bring the events in.
    static void Raise(const Signal<SystemServices> &event) { event.Raise(); }
};

}
