#pragma once

#include "StandIns/Backend/Frame.h"

namespace StandIns {

// The campaigns that designers have planned in the seed's folder "campaigns", and how far each player has come with
// them. The protocols of the client's campaign managers are built on this service: see CampaignActions.h.
class Campaigns : public Service {
public:
    // The seed's campaigns/NAME.json. Times are in milliseconds.
    struct Campaign {
        struct Bound {
            std::string identifier;
            std::optional<int64_t> least, most;
        };

        std::vector<std::string> triggers;
        std::vector<Bound> bounds;
        std::optional<int64_t> from, until, lasts, limit;
        int64_t cooldown = 0, order = 0;
        // The newer manager runs the action, the older one the promotion. The popups that these name exist.
        Dictionary action = nullptr, promotion = nullptr;
    };
    using Trees = std::map<std::string, Dictionary, std::less<>>;
    // All of the folder "campaigns".
    struct File {
        explicit File(Seed &seed);

        // The popups for actions, and those for promotions.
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

    // The campaigns that are on for this player at the trigger, the most urgent first. The identifiers are what his
    // client says of him.
    std::vector<Offer> At(const std::string &trigger, const std::string &player, const Dictionary &identifiers);
    // All campaigns, by their names.
    const std::map<std::string, Campaign, std::less<>> &All() const { return seeded.campaigns; }
    const Trees &Popups() const { return seeded.popups; }
    const Trees &OlderPopups() const { return seeded.olderPopups; }
    // Returns "since", when the campaign was offered, and "started", its last start, in milliseconds since 1970 or
    // null, and the number of "completions".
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
    // The addresses of all pictures and films, and a name that changes with them.
    Foundation::List Files() const;
    const std::string &FilesId() const { return filesId; }

private:
    bool IsNewReport(const std::string &player, const std::string &report);

    const File seeded;
    const FileSet files;
    std::string filesId;
};

}
