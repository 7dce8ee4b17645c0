#include "CommonSdk/Utils/BuildInfo.h"

#include "CommonSdk/Logging/LoggerManager.h"
#include "CommonSdk/Utils/JsonExtensions.h"
#include "Foundation/Files.h"

namespace Kelvane::CommonSdk {

namespace {

const RegisteredBuildInfo<KelvaneBuildInfo> buildInfo;

// The content of the file in which the versions are stored.
struct Versions {
    static void Describe(TypeDescription<Versions> type) {
        type.Field<&Versions::appVersion>("AppVersion").Field<&Versions::libraries>("Libraries");
    }
    std::string appVersion;
    LibraryBuildInfo::Libraries libraries;
};

LibraryBuildInfo::Libraries &Registered() {
    static LibraryBuildInfo::Libraries libraries;
    return libraries;
}

Logger &BuildInfoLog() {
    static Logger &log = LoggerManager::GetLogger("Kelvane.CommonSdk.Utils.LibraryBuildInfo");
    return log;
}

}

void BuildInfo::Describe(TypeDescription<BuildInfo> type) {
    type.Field<&BuildInfo::name>("Name")
        .Field<&BuildInfo::version>("Version")
        .Field<&BuildInfo::buildTime>("BuildTime")
        .Field<&BuildInfo::organization>("Organization")
        .Field<&BuildInfo::dependencies>("Dependencies")
        .Field<&BuildInfo::optionalDependencies>("OptionalDependencies");
}

void LibraryBuildInfo::Register(std::string_view name, BuildInfo info) {
    Registered().insert_or_assign(std::string(name), std::move(info));
}

std::vector<BuildInfo> LibraryBuildInfo::Get() {
    std::vector<BuildInfo> infos;
    for (const auto &[name, info] : Loaded())
        infos.push_back(info);
    return infos;
}

BuildInfo LibraryBuildInfo::ForAssembly(std::string_view name) {
    const Libraries &libraries = Loaded();
    const auto found = libraries.find(std::string(name));
    if (found == libraries.end())
        throw MissingKeyError("There is no library " + std::string(name));
    return found->second;
}

const LibraryBuildInfo::Libraries &LibraryBuildInfo::Loaded() {
    const std::lock_guard lock(mutex);
    if (!list)
        list = Load();
    return *list;
}

LibraryBuildInfo::Libraries LibraryBuildInfo::Load() const {
    if (storePath.empty())
        return Registered();
    const std::filesystem::path file = storePath / ".library-versions.json";
    if (std::filesystem::exists(file)) {
        try {
            const auto versions = FromJson<Versions>(ReadFile(file));
            if (versions.appVersion == appVersion)
                return versions.libraries;
        } catch (const Error &) {
            BuildInfoLog().Warn(std::current_exception(), "An error occurred parsing file " + file.string());
        }
    }
    try {
        WriteFile(file, ToJson(Versions{appVersion, Registered()}, AdvancedFormatting::Indented));
    } catch (const Error &) {
        BuildInfoLog().Error(std::current_exception(), "An error occurred saving file " + file.string());
    }
    return Registered();
}

}
