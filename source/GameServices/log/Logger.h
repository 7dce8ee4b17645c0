#pragma once

#include "GameServices/log/LogManager.h"

namespace gs::log {

// What the client's services log through:
//
//     const log::DefaultLogger logger = LoggerFactory::GetLogger("gs.store.FileStore");
//     logger.Warn("cannot read {0}", key, std::current_exception());
//
// The text is formatted only if the record is written. An error among the arguments is passed on even if the format has
// no placeholder for it.
class Logger {
public:
    virtual ~Logger() = default;

    virtual const std::string &Name() const = 0;
    virtual bool IsLevelEnabled(LogLevel level) const = 0;
    bool IsDebugEnabled() const { return IsLevelEnabled(LogLevel::Debug); }

    template <typename... Arguments>
    void Debug(std::string_view format, const Arguments &...args) const {
        Log(LogLevel::Debug, format, {args...});
    }
    template <typename... Arguments>
    void Info(std::string_view format, const Arguments &...args) const {
        Log(LogLevel::Info, format, {args...});
    }
    template <typename... Arguments>
    void Warn(std::string_view format, const Arguments &...args) const {
        Log(LogLevel::Warn, format, {args...});
    }
    template <typename... Arguments>
    void Error(std::string_view format, const Arguments &...args) const {
        Log(LogLevel::Error, format, {args...});
    }

protected:
    virtual void Log(LogLevel level, std::string_view format, std::initializer_list<LogArgument> args) const = 0;
};

// Writes to the log manager of the running client, or to the console if there is none. Can be kept for good, even after
// the client has ended.
class DefaultLogger final : public Logger {
public:
    explicit DefaultLogger(std::string_view name) : name(name) {}

    const std::string &Name() const override { return name; }
    bool IsLevelEnabled(LogLevel level) const override;

private:
    void Log(LogLevel level, std::string_view format, std::initializer_list<LogArgument> args) const override;

    std::string name;
};

}

namespace gs {

struct LoggerFactory {
    static log::DefaultLogger GetLogger(std::string_view name);
    static log::DefaultLogger GetLogger(const Type &type) { return GetLogger(type.FullName()); }
    template <typename T>
    static log::DefaultLogger GetLogger() {
        return GetLogger(Type::Of<T>());
    }
};

}
