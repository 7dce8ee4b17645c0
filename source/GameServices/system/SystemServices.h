#pragma once

#include "Foundation/Bytes.h"
#include "Foundation/Signal.h"
#include "GameServices/OptionalText.h"
#include "GameServices/system/TimeService.h"

#include <filesystem>
#include <map>
#include <vector>

namespace gs::metrics {
class Profiler;
}

namespace gs::system {

class DeviceInfo;

struct GSEventArgs {
    std::string Id;
};

struct FixedUpdateEventArgs {
    // In seconds.
    float FixedDeltaTime = 0;
};

// The client's access to the device and to events of the app's life.
class SystemServices : public TimeService {
public:
    using GSEventHandler = Delegate<void(const GSEventArgs &)>;

    // New handlers are called at once for the links that came before.
    class DeeplinkEvent {
    public:
        using Handler = Delegate<void(const std::string &link)>;

        Foundation::Connection Add(const Handler &handler);
        // Unlike other handlers, this one is also called when the same link comes again.
        void AddForEach(const Handler &handler);
        bool Remove(const Handler &handler) { return signal.Remove(handler); }
        bool Remove(Foundation::Connection connection) { return signal.Remove(connection); }

    private:
        friend SystemServices;

        Signal<SystemServices, const std::string &> signal;
        Signal<SystemServices, const std::string &> repeated;
        std::vector<std::string> deeplinks;
    };

    // --- Timers ---

    // Runs the action after `delay` milliseconds, never within this call. Any thread may call this. The returned
    // function cancels the action, and does nothing once it has run.
    virtual Action DelayedExecution(int64_t delay, Action action) = 0;
    virtual bool IsMainThread() const = 0;
    // The time since the client was created. Changes of the device's clock don't matter.
    virtual int64_t RuntimeInMilliseconds() const = 0;

    // --- The app's life: on the main thread, and only once the client has started ---

    Signal<SystemServices> OnForeground;
    Signal<SystemServices> OnBackground;
    Signal<SystemServices> OnUpdate;
    Signal<SystemServices> OnQuit;
    Signal<SystemServices> OnChangeGameLocale;
    DeeplinkEvent OnDeeplink;
    // This event is also raised before the client has started.
    Signal<SystemServices, const FixedUpdateEventArgs &> OnFixedUpdateDelegate;

    // The game's own events by name: see GSEvent.
    void RegisterGSEventHandler(std::string_view eventId, const GSEventHandler &handler);
    void NotifyEvent(std::string_view eventId) const;
    virtual void SetGameLocale(const std::string &locale) = 0;

    // --- Random numbers ---

    // Returns a number of at least `start` and less than `end`, or `start` if both are equal.
    virtual int32_t RandomInt(int32_t start, int32_t end) = 0;
    // The text has letters and digits.
    virtual std::string RandomString(int32_t length) = 0;
    virtual Uuid CreateNewGuid() = 0;

    // --- Files. An empty path means that there is none. ---

    virtual bool CanStoreFiles() const = 0;
    virtual std::filesystem::path PersistentDataPath() const = 0;
    // Where older installations kept their data.
    virtual std::vector<std::filesystem::path> AlternativePersistentDataPaths() const = 0;
    // The folder with the files that came with the app.
    virtual std::filesystem::path StreamingAssetsPath() const = 0;
    virtual std::filesystem::path GetUniqueTempPath() const = 0;
    // Returns -1 if the platform does not tell the length.
    virtual int64_t GetFileInfoLength(const std::filesystem::path &fileName) const = 0;

    // --- The app and the device ---

    virtual OptionalText AppVersion() const = 0;
    virtual OptionalText BundleId() const = 0;
    virtual system::DeviceInfo &DeviceInfo() = 0;
    virtual metrics::Profiler &Profiler() = 0;
    virtual bool AppInstalled(std::string_view scheme) const = 0;
    virtual bool IsMobilePlatform() const = 0;
    virtual bool IsEditor() const = 0;
    virtual bool IsTesting() const = 0;

    // --- The console ---

    virtual void LogInfo(std::string_view message) const = 0;
    virtual void LogWarning(std::string_view message) const = 0;
    virtual void LogError(std::string_view message) const = 0;
    virtual void LogException(const std::exception_ptr &exception) const = 0;

protected:
    // Called by subclasses.
    static void Raise(const Signal<SystemServices> &event) { event.Raise(); }
    void RaiseFixedUpdate(const FixedUpdateEventArgs &args) const { OnFixedUpdateDelegate.Raise(args); }
    // Keeps the link for handlers that are added later; with `announce`, also calls the current ones. If the same link
    // has come before, only handlers from AddForEach are called again.
    void AddDeeplink(const std::string &link, bool announce);

private:
    std::map<std::string, Signal<SystemServices, const GSEventArgs &>, std::less<>> registeredEvents;
};

}
