#pragma once

#include "StandIns/Backend/Frame.h"

namespace StandIns {

// What designers have planned in the seed's folder "campaigns", and how far each player has come with it. The protocols
// of the client's campaign managers stand on this: see CampaignActions.h.
class Campaigns : public Service {
public:
    struct Offer {
        std::string name;
        Dictionary campaign = nullptr;
        // In milliseconds since 1970; none for a campaign without an end.
        std::optional<int64_t> end;
    };

    explicit Campaigns(Frame &frame);

    // Those that are on for this player at the trigger, the most urgent first. The identifiers are what his client says
    // of him.
    std::vector<Offer> At(const std::string &trigger, const std::string &player, const Dictionary &identifiers);
    // By their names.
    const Dictionary &All() const { return campaigns; }
    // None for one that does not exist.
    Dictionary Find(std::string_view campaign) const;
    // "since" when it was offered and last "started", in milliseconds since 1970 or null, and its "completions".
    Dictionary Progress(const std::string &player, const std::string &campaign);
    // One that lasts only for a while runs from then on.
    void Begin(const std::string &player, const std::string &campaign, int64_t since);
    // A report that comes again counts once.
    void CountStart(const std::string &player, const std::string &campaign, const std::string &report);
    void CountCompletion(const std::string &player, const std::string &campaign, const std::string &report);

    // A copy of the tree with the backend's address for "{server}".
    Value Fill(const Value &tree) const;
    // The addresses of all pictures and films, and a name that changes with them.
    Foundation::List Files() const;
    const std::string &FilesId() const { return filesId; }

private:
    bool IsNewReport(const std::string &player, const std::string &report);

    const Dictionary campaigns;
    const FileSet files;
    std::string filesId;
};

}
