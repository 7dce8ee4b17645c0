#include "Game/Configuration/Constants/IdFamilies.h"

#include <sstream>

namespace Tarrowby {

namespace {

// Adds `id` with each "#" replaced by the next word of the group. If the last word is a range such as "1-5", adds an id
// for each number in it.
void AddIdsOfGroup(std::string id, const std::string &group, std::vector<std::string> &ids) {
    std::istringstream words(group);
    for (std::string word; words >> word;) {
        const size_t place = id.find('#');
        const size_t dash = word.find('-');
        if (dash == std::string::npos) {
            id.replace(place, 1, word);
            continue;
        }
        for (int number = std::stoi(word); number <= std::stoi(word.substr(dash + 1)); ++number)
            ids.push_back(std::string(id).replace(place, 1, std::to_string(number)));
        return;
    }
    ids.push_back(id);
}

}

std::vector<std::string> IdsOf(std::string_view prefix, std::span<const IdFamily> families) {
    std::vector<std::string> ids;
    for (const IdFamily &family : families) {
        const std::string id = std::string(prefix).append(family.pattern);
        if (family.groups.empty())
            ids.push_back(id);
        std::istringstream groups{std::string(family.groups)};
        for (std::string group; std::getline(groups, group, ',');)
            AddIdsOfGroup(id, group, ids);
    }
    return ids;
}

}
