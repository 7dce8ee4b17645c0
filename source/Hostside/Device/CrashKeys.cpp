/*
 * Keeps a table of keys and values, and writes it to the console after each exception that is
 * logged there. The table starts to listen when it is first used, which is at the first call of
 * Set.
 */
#include "Hostside/Device/CrashKeys.h"

#include "Foundation/ProcessState.h"
#include "Hostside/Frames/Console.h"

#include <map>
#include <mutex>

namespace Hostside {

namespace {

class KeyTable : public Target {
public:
    KeyTable() { Console::AddHandler(Delegate(this, &KeyTable::Follow)); }
    ~KeyTable() override { EndLife(); }

    void Set(std::string_view key, std::string_view value) {
        const std::lock_guard lock(mutex);
        if (value.empty())
            values.erase(std::string(key));
        else
            values.insert_or_assign(std::string(key), value);
    }

private:
    void Follow(const ConsoleEntry &entry) {
        // The line logged below is an entry too, and this check keeps it from causing another.
        if (entry.kind != ConsoleKind::Exception)
            return;
        std::string text;
        {
            // The lock ends before the logging, since a console handler that sets a key would
            // otherwise wait for it forever.
            const std::lock_guard lock(mutex);
            for (const auto &[key, value] : values)
                text += (text.empty() ? "" : ", ") + key + ": " + value;
        }
        if (!text.empty())
            Console::Log("That was with " + text);
    }

    std::mutex mutex;
    std::map<std::string, std::string> values;
};

constinit ProcessWide<KeyTable> table;

}

void CrashKeys::Set(std::string_view key, std::string_view value) { table.Get().Set(key, value); }

}
