#pragma once

#include "GameServices/dlc/DLCAdapter.h"
#include "GameServices/dlc/DownloadFolder.h"

namespace gs::dlc {

// Notes what the platform's downloader would be told, and finds the files that a test has put into its folder. A client
// gets it as "gs.dlc.NotedAdapter".
struct NotedAdapter final : DLCAdapter {
    void Init() override { starts.clear(); }
    void Start(const std::string &processedId, const OptionalText &json, int32_t priority, bool forceUpdate) override {
        starts.push_back(Format("{0} {1} {2} {3}", processedId, json.value_or("none"), priority, forceUpdate));
    }
    OptionalText ResolvePath(const std::string &pathname, bool) override {
        const auto place = DownloadFolder::PlaceOf(pathname);
        return place && std::filesystem::exists(*place) ? OptionalText(place->string()) : OptionalText();
    }
    DLC::Listing GetDirectoryListing(const std::string &) override { return {}; }
    void SetFileDownloadPriority(const std::string &, int32_t, const std::string &) override {}
    void ApplicationDidEnterBackground() override {}
    void FetchManifest(const std::string &) override {}

    static void Describe(TypeDescription<NotedAdapter> type);
    static inline std::vector<std::string> starts;
};

}
