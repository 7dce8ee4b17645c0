#pragma once

#include "Foundation/Types.h"

#include <filesystem>
#include <map>
#include <mutex>
#include <optional>
#include <string>
#include <vector>

namespace Kelvane::CommonSdk {

// Each client library describes itself by such a class in its own namespace, and registers it:
//
//     static const RegisteredBuildInfo<KelvaneBuildInfo> buildInfo;
struct KelvaneBuildInfo {
    static constexpr std::string_view Name = "Kelvane.CommonSdk";
    static constexpr std::string_view Version = "1.74.0";
    // Milliseconds since the Unix epoch.
    static constexpr int64_t BuildTime = 1782337132215;
};

struct BuildInfo {
    using VersionsByName = std::map<std::string, std::string>;
    static void Describe(TypeDescription<BuildInfo> type);

    std::optional<std::string> name;
    std::optional<std::string> version;
    std::optional<int64_t> buildTime;
    std::optional<std::string> organization;
    std::optional<VersionsByName> dependencies;
    std::optional<VersionsByName> optionalDependencies;
};

// The known names and versions of the client libraries in this app. They are stored in a file until the app's version
// changes.
class LibraryBuildInfo {
public:
    using Libraries = std::map<std::string, BuildInfo>;

    // If `storePath` is empty, nothing is stored.
    LibraryBuildInfo(std::string appVersion, std::filesystem::path storePath)
        : appVersion(std::move(appVersion)), storePath(std::move(storePath)) {}

    std::vector<BuildInfo> Get();
    // Throws a MissingKeyError if the library isn't known.
    BuildInfo ForAssembly(std::string_view name);

    static void Register(std::string_view name, BuildInfo info);

private:
    const Libraries &Loaded();
    Libraries Load() const;

    const std::string appVersion;
    const std::filesystem::path storePath;
    std::mutex mutex;
    std::optional<Libraries> list;
};

template <typename Info>
struct RegisteredBuildInfo {
    RegisteredBuildInfo() {
        BuildInfo info{std::string(Info::Name), std::string(Info::Version), Info::BuildTime};
        if constexpr (requires { Info::Organization; })
            info.organization = Info::Organization;
        if constexpr (requires { Info::Dependencies; })
            info.dependencies = Info::Dependencies;
        if constexpr (requires { Info::OptionalDependencies; })
            info.optionalDependencies = Info::OptionalDependencies;
        LibraryBuildInfo::Register(Info::Name, std::move(info));
    }
};

}
