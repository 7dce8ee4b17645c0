/*
 * Answers questions about the machine from Linux's own files, the environment and the preferences,
 * and passes requests on to SDL and the desktop. What can't be read becomes a default, a zero or
 * an empty value instead of an error. The clipboard, the waiting alerts and the list of started
 * openers are the state kept here between calls.
 */
#include "Hostside/Device/Device.h"

#include "Foundation/Bytes.h"
#include "Foundation/Culture.h"
#include "Foundation/Preferences.h"
#include "Foundation/ProcessState.h"
#include "Foundation/Text.h"
#include "Foundation/Types.h"
#include "Hostside/Device/Folders.h"
#include "Hostside/Device/IAppLinks.h"
#include "Hostside/Frames/Console.h"

#include <SDL.h>

#include <algorithm>
#include <fstream>
#include <spawn.h>
#include <sys/utsname.h>
#include <sys/wait.h>
#include <unistd.h>
#include <vector>

namespace Hostside {

// --- Device information ---

std::string Device::Model() {
    std::string model;
    // If the file can't be read, the text stays empty and the general name below is returned.
    std::getline(std::ifstream("/sys/class/dmi/id/product_name"), model);
    model = Trim(model);
    return model.empty() ? "Linux computer" : model;
}

std::string Device::OperatingSystem() {
    utsname system{};
    uname(&system);
    return std::string(system.sysname) + " " + system.release;
}

std::string Device::Locale() { return ChosenLocale().value_or(std::string(cultureName)); }

std::optional<std::string> Device::ChosenLocale() {
    // In the order in which the system itself ranks them. A variable that is unset or names no
    // known culture leaves the choice to the next one.
    for (const char *name : {"LC_ALL", "LC_MESSAGES", "LANG"}) {
        const char *setting = std::getenv(name);
        const std::string_view text = setting ? setting : "";
        // The setting is a text like "en_US.UTF-8".
        const std::string locale = Replace(text.substr(0, text.find_first_of(".@")), "_", "-");
        // For "en_US.UTF-8", the encoding is cut off at the dot and "en-US" is looked up.
        // "de_DE@euro" becomes "de-DE".
        if (IsKnownCulture(locale))
            return locale;
    }
    return std::nullopt;
}

std::string Device::SystemLanguage() {
    // A text like "pt_BR:pt:en", the best language first.
    const char *languages = std::getenv("LANGUAGE");
    // Takes front() without a check, so Split has to return at least one part even for an empty
    // text.
    return Split(languages ? languages : "", ':').front();
}

std::string Device::Region() {
    const std::string locale = Locale();
    // A locale such as "de" names no region, so the default culture is used in its place. From
    // "en-US", the part after the last hyphen is "US".
    const std::string &complete = Contains(locale, "-") ? locale : std::string(cultureName);
    return complete.substr(complete.rfind('-') + 1);
}

std::string Device::UniqueId() {
    constexpr std::string_view key = "deviceId";
    Preferences &preferences = Preferences::Current();
    std::string id = preferences.GetText(key);
    if (id.empty()) {
        id = ToHex(Uuid::Random().bytes);
        preferences.SetText(key, id);
        // Written at once, so that the next start finds the same identifier even if this run ends
        // abruptly.
        Guarded([&] { preferences.Flush(); });
    }
    return id;
}

static std::filesystem::space_info Space() {
    std::error_code error;
    // Takes the nearest folder above that exists: on a read-only disk, the one for the data may never have been made.
    std::filesystem::path folder = Folders::PersistentData();
    // The root has no relative path, so the loop ends there at the latest.
    while (folder.has_relative_path() && !exists(folder, error))
        folder = folder.parent_path();
    const std::filesystem::space_info space = std::filesystem::space(folder, error);
    // After an error, the library fills its result with the largest values, so an empty one is
    // returned to give 0.
    return error ? std::filesystem::space_info() : space;
}

// Counts what an ordinary user may still fill, which can be less than all free blocks.
int64_t Device::FreeSpace() { return int64_t(Space().available); }
int64_t Device::TotalSpace() { return int64_t(Space().capacity); }

int64_t Device::MemoryUsage() {
    int64_t size = 0, resident = 0;
    // The first two numbers are the total and the resident size, both in pages. With pages of 4096
    // bytes, 1000 resident pages give 4,096,000 bytes.
    std::ifstream("/proc/self/statm") >> size >> resident;
    return resident * sysconf(_SC_PAGESIZE);
}

int32_t Device::GraphicsMemory() {
    int64_t largest = 0;
    std::error_code ignored;
    // With the error code, a missing folder gives an empty loop rather than an exception, and the
    // result is 0.
    for (const auto &card : std::filesystem::directory_iterator("/sys/class/drm", ignored)) {
        int64_t size = 0;
        std::ifstream(card.path() / "device/mem_info_vram_total") >> size;
        largest = std::max(largest, size);
    }
    // From bytes to megabytes: 8,589,934,592 >> 20 is 8192.
    return int32_t(largest >> 20);
}

// --- The clipboard ---

// The clipboard for programs without a window.
static constinit ProcessWide<std::string> ownClipboard;

std::string Device::Clipboard() {
    if (!SDL_WasInit(SDL_INIT_VIDEO))
        return ownClipboard.Get();
    // SDL allocates the text, so SDL has to free it.
    const std::unique_ptr<char, decltype(&SDL_free)> text(SDL_GetClipboardText(), &SDL_free);
    return text ? text.get() : "";
}

void Device::SetClipboard(const std::string &text) {
    if (!SDL_WasInit(SDL_INIT_VIDEO))
        ownClipboard.Get() = text;
    else if (SDL_SetClipboardText(text.c_str()) != 0)
        Console::Warning(std::string("The clipboard takes no text: ") + SDL_GetError());
}

// --- Alerts ---

static constinit ProcessWide<std::vector<Device::Alert>> waitingAlerts;

void Device::ShowAlert(Alert alert) { waitingAlerts.Get().push_back(std::move(alert)); }

std::vector<Device::Alert> Device::TakeAlerts() { return std::exchange(waitingAlerts.Get(), {}); }

// --- Addresses ---

static bool IsWebAddress(std::string_view address) {
    constexpr std::string_view forbidden = "\"<>\\^`{|}\x7F";
    // The cast matters where char is signed: bytes above 127 would be negative there and be
    // refused like control characters.
    const auto mayOccur = [&](char c) { return uint8_t(c) > ' ' && forbidden.find(c) == std::string_view::npos; };
    const size_t schemeEnd = address.find("://");
    const std::string_view scheme = address.substr(0, schemeEnd);
    return schemeEnd != address.npos && (EqualsIgnoringCase(scheme, "http") || EqualsIgnoringCase(scheme, "https")) &&
           address.size() > schemeEnd + 3 && std::ranges::all_of(address, mayOccur);
}

static bool OpenOnDesktop(const std::string &address) {
    // Collects the openers that have ended, since they would otherwise stay as zombies.
    static std::vector<pid_t> openers;
    // While an opener still runs, waitpid returns 0 and it stays in the list. Any other result
    // means that there is nothing left to wait for.
    std::erase_if(openers, [](pid_t opener) { return waitpid(opener, nullptr, WNOHANG) != 0; });

    // Starts the browser in a session of its own, since it outlives the game.
    posix_spawnattr_t attributes;
    posix_spawnattr_init(&attributes);
    posix_spawnattr_setflags(&attributes, POSIX_SPAWN_SETSID);
    // Copies, since the argument array needs characters that aren't const. No shell is involved,
    // so the address arrives as one argument.
    std::string program = "xdg-open", argument = address;
    char *const arguments[] = {program.data(), argument.data(), nullptr};
    pid_t opener = 0;
    // The error is the return value here, not errno. Success only means that the opener has
    // started, not that it could show the address.
    const int error = posix_spawnp(&opener, arguments[0], nullptr, &attributes, arguments, environ);
    posix_spawnattr_destroy(&attributes);
    if (error) {
        Console::Warning("No address can be opened here: " + std::generic_category().message(error));
        return false;
    }
    openers.push_back(opener);
    return true;
}

static bool OpenInApp(const std::string &address) {
    // Without a class of this name, the address goes on to the desktop.
    const Type *links = Type::Find(IAppLinks::ClassName);
    return links && links->Create<IAppLinks>()->Open(address);
}

bool Device::OpenAddress(const std::string &address) {
    if (IsWebAddress(address))
        return OpenInApp(address) || OpenOnDesktop(address);
    Console::Warning("Only web addresses can be opened, not \"" + address + "\"");
    return false;
}

bool Device::OpenAppSettings() { return OpenFolder(Preferences::Current().Folder().string()); }

// The opener gets a complete path, which starts with a slash and so can't be taken for an option.
bool Device::OpenFolder(const std::string &folder) { return OpenOnDesktop(std::filesystem::absolute(folder).string()); }

}
