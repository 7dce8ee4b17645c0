#pragma once

#include "StandIns/Backend/Frame.h"

namespace StandIns {

// The designers' campaigns, from the seed's folder "campaigns", and each player's progress in them. CampaignActions and
// CampaignPromotions offer them to the client's campaign managers.
class Campaigns : public Service {
public:
    // A campaign, read from the designers' file campaigns/NAME.json. All times and durations here are in milliseconds.
    struct Campaign {
        struct Bound {
            std::string identifier;
            std::optional<int64_t> least, most;
        };

        std::vector<std::string> triggers;
        std::vector<Bound> bounds;
        std::optional<int64_t> from, until, lasts, limit;
        int64_t cooldown = 0, order = 0;
        // `action` is for the newer of the client's two campaign managers, `promotion` for the older one. Either may be
        // null. A popup that they name is sure to exist.
        Dictionary action = nullptr, promotion = nullptr;
    };
    using Trees = std::map<std::string, Dictionary, std::less<>>;
    // Reads and holds everything in the seed's folder "campaigns".
    struct File {
        explicit File(Seed &seed);

        // Popups by name: `popups` for a campaign's `action`, `olderPopups` for its `promotion`.
        Trees popups, olderPopups;
        std::map<std::string, Campaign, std::less<>> campaigns;
    };

    struct Offer {
        std::string name;
        const Campaign *campaign;
        // In milliseconds since 1970; none for a campaign without an end.
        std::optional<int64_t> end;
    };

    explicit Campaigns(Frame &frame);

    // The campaigns that are open to the player when `trigger` occurs, the most urgent first. `identifiers` holds what
    // his client reports of him, such as {"unlockedLevelId": 30}.
    std::vector<Offer> At(const std::string &trigger, const std::string &player, const Dictionary &identifiers);
    // All campaigns, by their names.
    const std::map<std::string, Campaign, std::less<>> &All() const { return seeded.campaigns; }
    const Trees &Popups() const { return seeded.popups; }
    const Trees &OlderPopups() const { return seeded.olderPopups; }
    // Returns "since" (when the campaign was offered), "started" (when it last began) and "completions" (their number).
    // The times are in milliseconds since 1970, or null.
    Dictionary Progress(const std::string &player, const std::string &campaign);
    // Begins the campaign for this player. If it lasts only for a while, its time runs from `since` on.
    void Begin(const std::string &player, const std::string &campaign, int64_t since);
    // A report that is sent again doesn't count again.
    void CountStart(const std::string &player, const std::string &campaign, const std::string &report);
    void CountCompletion(const std::string &player, const std::string &campaign, const std::string &report);
    // Gives the player the progress that was stored for his device before he had an account. If both have progress, the
    // higher count and the later start stay.
    void HandOver(const std::string &device, const std::string &player);

    // A copy of the tree with the backend's address for "{server}".
    Value Fill(const Value &tree) const;
    // The addresses of all pictures and films of campaigns. FilesId changes whenever one of them does.
    Foundation::List Files() const;
    const std::string &FilesId() const { return filesId; }

private:
    bool IsNewReport(const std::string &player, const std::string &report);

    const File seeded;
    const FileSet files;
    std::string filesId;
};

}
