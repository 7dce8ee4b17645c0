#include "Application/ContentCheck/ContentCheck.h"

#include "Application/ContentCheck/CalendarCheck.h"
#include "Application/ContentCheck/TreeWalk.h"
#include "Application/Tours/PlayTours.h"
#include "Foundation/Conversion.h"
#include "Foundation/FileMemory.h"
#include "Foundation/Files.h"
#include "Foundation/Format.h"
#include "Foundation/Lenient.h"
#include "Foundation/Numbers.h"
#include "Foundation/Text.h"
#include "Game/Campaigns/TemplateSaleAction.h"
#include "Game/Configuration/Constants/StoreConstants.h"
#include "Game/EventKit/LiveChanges.h"
#include "Game/Store/IStoreFeatures.h"
#include "GameServices/crm/v3/actions/BundleActions.h"
#include "GameServices/crm/v3/actions/LinkActions.h"
#include "GameServices/crm/v3/actions/MapBadgeAction.h"
#include "Hostside/Device/ContentFolder.h"
#include "Hostside/Device/Folders.h"
#include "Hostside/Device/SystemMemory.h"
#include "Hostside/Frames/Console.h"
#include "Hostside/Frames/ToldProblems.h"
#include "Hostside/Scene/ContentLoader.h"
#include "MatchGame/Levels/LevelDefinition.h"
#include "SecondEngine/Games/BlockGoals.h"
#include "StandIns/Backend/Protocol/Trees.h"

// All names in the code, one to a line, as cmake/quote-names.sh writes them.
extern const char quotedNames[];

namespace Tarrowby {

namespace {

// Checks gathered lists. Reports a misspelt name behind "gather", and a file of entries that no list gathers.
void CheckLists(const KnownNames::File &file, const NameSet &gathered, const NameSet &parts) {
    const auto meantIn = [](const NameSet &names, const NameSet &but, std::string_view wrong) {
        NameSet others;
        std::ranges::set_difference(names, but, std::inserter(others, others.end()));
        return SuggestionFrom(others, wrong);
    };
    for (size_t i = 1; i < file.quoted.size(); ++i)
        if (const std::string_view list = file.quoted[i]; file.quoted[i - 1] == "gather" && !parts.contains(list))
            if (const std::string meant = meantIn(parts, gathered, list); !meant.empty())
                file.Report(file.LineOf(list), Format("No file is a part of \"{0}\"{1}", list, meant));
    const std::string part = file.ListName();
    if (parts.contains(part) && !gathered.contains(part) && meantIn(gathered, parts, part).empty())
        file.Report(1, Format("No list gathers \"{0}\"{1}", part, SuggestionFrom(gathered, part)));
}

// Reports paths, such as "pictures/icons/coins", that lead to no file. Files in folders that may be downloaded can be
// missing.
void CheckPaths(const KnownNames::File &file, const KnownNames &known) {
    if (file.name.starts_with("backend/bundles/"))
        return;
    const auto mayBeDownloaded = [&](std::string_view path) {
        const KnownNames::File *const downloads = known.Find("backend/config/asset.json");
        return downloads && std::ranges::any_of(downloads->quoted, [&](std::string_view folder) {
                   return path.starts_with(folder) && (path.size() == folder.size() || path[folder.size()] == '/');
               });
    };
    for (const std::string_view quoted : file.quoted) {
        const size_t separator = quoted.find('/');
        if (separator == quoted.npos || !known.Paths().contains(quoted.substr(0, separator)))
            continue;
        const std::string_view path = quoted.substr(0, quoted.find('#'));
        // Paths() has no file extensions, but the content names some files with theirs, such as fonts.
        if (!known.Paths().contains(path) && !known.Paths().contains(path.substr(0, path.rfind('.'))) &&
            !mayBeDownloaded(path))
            file.Report(file.LineOf(quoted),
                        Format("There is no file \"{0}\"{1}", path, SuggestionFrom(known.Paths(), path)));
    }
}

// Returns the letters that nothing uses yet, such as "; free: E, Q"; empty if there are none.
std::string FreeLetters(std::string_view letters, const std::function<bool(const std::string &)> &isTaken) {
    std::string free;
    for (const char each : letters)
        if (const std::string letter(1, each); !isTaken(letter))
            free += (free.empty() ? "; free: " : ", ") + letter;
    return free;
}
constexpr std::string_view ALPHABET = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz";

// Reports a key that stands twice in the same dictionary. Only the last one counts, so if two pieces had the same
// letter, one of them would be gone from all levels.
void CheckKeys(const KnownNames::File &file) {
    std::vector<std::vector<std::string_view>> open;
    const char *before = file.text.data();
    for (const std::string_view quoted : file.quoted) {
        for (const char letter : std::string_view(before, quoted.data())) {
            if (letter == '{')
                open.emplace_back();
            else if (letter == '}' && !open.empty())
                open.pop_back();
        }
        before = quoted.data() + quoted.size() + 1;
        const size_t behind = file.text.find_first_not_of(" \t\r\n", size_t(before - file.text.data()));
        const bool isKey = behind != std::string::npos && file.text[behind] == ':';
        if (!isKey || open.empty())
            continue;
        if (std::ranges::count(open.back(), quoted) > 0) {
            const auto isTaken = [&](const std::string &letter) { return std::ranges::count(file.quoted, letter) > 0; };
            file.Report(file.LineOf(quoted), Format("\"{0}\" stands here twice, and only the last one counts{1}",
                                                    quoted, quoted.size() == 1 ? FreeLetters(ALPHABET, isTaken) : ""));
        }
        open.back().push_back(quoted);
    }
}

// Reports texts whose key is taken already: only a key's first text is shown. `places` has the keys of all earlier
// texts in this language, with their files.
void CheckTexts(const KnownNames::File &file, std::map<std::string_view, const KnownNames::File *> &places) {
    for (size_t i = 1; i < file.quoted.size(); ++i)
        if (file.quoted[i - 1] == "Key")
            if (const auto [place, isNew] = places.try_emplace(file.quoted[i], &file); !isNew)
                file.Report(file.LineOf(file.quoted[i]),
                            Format("The text \"{0}\" stands in {1} already", file.quoted[i], place->second->name));
}

// Reports an unknown name in a field that mostly holds names of this kind, such as the keys of texts.
void CheckUses(const KnownNames &known, std::string_view kind, const NameSet &names,
               const std::set<std::string> &changed) {
    struct Field {
        size_t goodUses = 0;
        std::vector<std::pair<const KnownNames::File *, std::string_view>> others;
    };
    const auto isInNames = [](char letter) { return letter == '_' || std::isalnum(uint8_t(letter)) != 0; };
    std::map<std::string_view, Field> fields;
    for (const KnownNames::File &file : known.Files())
        for (size_t i = 1; i < file.quoted.size(); ++i) {
            const std::string_view name = file.quoted[i];
            if (!Contains(name, "_") || !std::ranges::all_of(name, isInNames))
                continue;
            if (Field &field = fields[file.quoted[i - 1]]; names.contains(name))
                ++field.goodUses;
            else
                field.others.emplace_back(&file, name);
        }
    for (const auto &[key, field] : fields) {
        // Checks only fields that mostly hold known names. Leaves out keys, types, ids and items of the store, which
        // may equal the name of a text or picture by chance.
        if (field.goodUses < std::max<size_t>(2, field.others.size()) || key == "key" || key == "type" ||
            key == "storeItem" || key.ends_with("Id"))
            continue;
        for (const auto &[file, name] : field.others)
            if (changed.empty() || changed.contains(file->name)) {
                const std::string meant = SuggestionFrom(names, name);
                file->Report(file->LineOf(name),
                             Format("There is no {0} \"{1}\"{2}", kind, name,
                                    meant.empty() ? Format("; elsewhere \"{0}\" names {1}s", key, kind) : meant));
            }
    }
}

// Checks the rewards in any file: each has to name something that exists, and an amount of at least 1.
class RewardCheck : TreeWalk {
public:
    static bool IsFor(const KnownNames::File &file) {
        return file.Quotes({"quantity", "amount", "currency", "RewardKey", "items", "bundle", "bundleData"});
    }
    RewardCheck(const KnownNames::File &file, const KnownNames &known) : TreeWalk(file), known(known) {}

    void Check(const Value &value) {
        const auto has = [&](std::string_view key) { return value.IsDictionary() && value.AsDictionary().Has(key); };
        // Whether this is a reward of a type and an amount, with nothing else but perhaps "data".
        const bool isPair = has("amount") && value.AsDictionary().Count() == 2 + size_t(has("data"));
        Each(value, [&](std::string_view key, const Value &member) {
            if (key == "currency" || key == "RewardKey" || (key == "key" && has("quantity")) ||
                (isPair && (key == "type" || key == "name")))
                CheckName(member);
            else if ((key == "quantity" && (has("key") || has("subType"))) || (key == "Quantity" && has("RewardKey")) ||
                     (isPair && key == "amount"))
                // A reward with "data" may have its amount in there, so the one beside it isn't checked.
                CheckAmount(has("data") ? Value() : member);
            else if (IsTableOfRewards(key, member))
                Each(member, [&](std::string_view name, const Value &amount) {
                    CheckName(name);
                    CheckAmount(amount);
                });
            else
                Check(member);
        });
    }

private:
    // Whether the value is a table such as {"Coins": 5, "SpoonBooster": 1}.
    static bool IsTableOfRewards(std::string_view key, const Value &value) {
        return (key == "items" || key == "bundle" || key == "bundleData") && value.IsDictionary() &&
               std::ranges::all_of(value.AsDictionary(), [](const auto &item) { return item.value.IsNumber(); });
    }
    void CheckName(const Value &name) const {
        if (name.IsText() && !known.Rewards().contains(name.AsText()))
            Report(
                Format("There is no reward \"{0}\"{1}", name.AsText(), SuggestionFrom(known.Rewards(), name.AsText())));
    }
    void CheckAmount(const Value &amount) const {
        if (amount.IsNumber() && Convert<double>(amount) < 1)
            Report("An amount has to be at least 1");
    }

    const KnownNames &known;
};

// Returns the number behind a key, or the text without its quotes.
std::string_view ValueBehind(std::string_view key, const KnownNames::File &file) {
    const size_t start = file.text.find_first_not_of("\": \n", size_t(key.end() - file.text.data()));
    const size_t end = std::min(file.text.find_first_of("\",} \n", start), file.text.size());
    return std::string_view(file.text).substr(std::min(start, end), end - start);
}

// The file in which each id of a popup, store item or the like stands. The key consists of a part of the file's path,
// the name of the id's field, and the id.
using Ids = std::map<std::array<std::string_view, 3>, const KnownNames::File *>;

// Reports an id that another thing of the same kind has, since only one of the two would be found. `ids` has those of
// all earlier files.
void CheckIds(const KnownNames::File &file, Ids &ids) {
    constexpr std::pair<std::string_view, std::string_view> kinds[] = {
        {"lists/popups.json", "id"},
        {"lists/reminders.json", "id"},
        {"lists/sprites.json", "key"},
        {"lists/deepLinks.json", "deepLinkKey"},
        {"lists/deepLinks.json", "deepLinkTypeId"},
        {"economy/storeitem/", "itemID"},
    };
    for (const auto &[files, key] : kinds) {
        if (!Contains(file.name, files))
            continue;
        for (const std::string_view quoted : file.quoted) {
            if (quoted != key)
                continue;
            const std::string_view id = ValueBehind(quoted, file);
            if (const auto [place, isNew] = ids.try_emplace({files, key, id}, &file); !isNew)
                file.Report(file.LineOf(quoted),
                            Format("The {0} {1} stands in {2} already", key, id, place->second->name));
        }
    }
}

// Reports a "popupType" that isn't the id of any popup.
void CheckPopups(const KnownNames::File &file, const Ids &ids) {
    for (const std::string_view quoted : file.quoted) {
        // Elsewhere, the name can also be a value, as in the workbench's tooltips.
        const bool isKey = quoted == "popupType" && file.text[size_t(quoted.end() - file.text.data()) + 1] == ':';
        if (isKey && !ids.contains({"lists/popups.json", "id", ValueBehind(quoted, file)}))
            file.Report(file.LineOf(quoted), Format("No popup has the id {0}", ValueBehind(quoted, file)));
    }
}

// Reports unknown names in the lists that order the badges: the badge that was meant would come last on the right.
void CheckBadges(const KnownNames::File &file, const KnownNames &known, const NameSet &badges) {
    if (!file.name.ends_with("lists/leftBadges.json") && !file.name.ends_with("lists/rightBadges.json"))
        return;
    for (const std::string_view quoted : file.quoted)
        if (!badges.contains(quoted) && !known.IsInCode(quoted))
            file.Report(file.LineOf(quoted),
                        Format("No badge is called \"{0}\"{1}", quoted, SuggestionFrom(badges, quoted)));
}

void CheckAmounts(const KnownNames::File &file) {
    for (const std::string_view key : file.quoted) {
        const size_t value = file.text.find_first_not_of("\": \n", size_t(key.end() - file.text.data()));
        if (value == std::string::npos || file.text[value] != '-')
            continue;
        if (key == "price" || key == "cost")
            file.Report(file.LineOf(key), "A price can't be negative");
    }
}

// Reports what is sold for money but missing in the list that the game requests from the device's store.
void CheckProducts(const KnownNames::File &file, const NameSet &products) {
    for (size_t i = 1; i < file.quoted.size(); ++i) {
        const std::string_view item = file.quoted[i];
        const std::string key = ToLower(file.quoted[i - 1]);
        const bool isProduct = (key.ends_with("itemid") || key.ends_with("sku")) && item.starts_with("com.");
        if (isProduct && !products.contains(item))
            file.Report(file.LineOf(item), Format("The store's \"skus\" don't have \"{0}\", so nobody can buy it{1}",
                                                  item, SuggestionFrom(products, item)));
    }
}

// Reports entries of the store's screen whose item doesn't exist, since the screen would leave them out. Videos and the
// "more" button need no item.
class ItemCheck : TreeWalk {
public:
    static bool IsFor(const KnownNames::File &file) { return file.Quotes({"itemID", "storeItemId"}); }
    ItemCheck(const KnownNames::File &file, const KnownNames &, const NameSet &items) : TreeWalk(file), items(items) {}

    void Check(const Value &value) {
        Each(value, [&](std::string_view key, const Value &member) {
            if (key != "itemID" && key != "storeItemId")
                return Check(member);
            const std::string_view item = member.AsText();
            const Value *const type = value.AsDictionary().Find("type");
            const bool isItem = !type || (*type != Value("StoreVideoAdLives") && *type != Value("StoreMoreButton"));
            // An entry with a "cost" defines an item instead of naming one.
            if (isItem && !item.starts_with("com.") && !items.contains(item) && !value.AsDictionary().Has("cost"))
                Report(Format("No item for sale is called \"{0}\"{1}", item, SuggestionFrom(items, item)));
        });
    }

private:
    const NameSet &items;
};

// Reports inbox messages of a type that no model serves, since they would never appear.
class MessageCheck : TreeWalk {
public:
    static bool IsFor(const KnownNames::File &file) {
        return file.IsIn("backend/inbox") || file.IsIn("backend/player-inbox");
    }
    MessageCheck(const KnownNames::File &file, const KnownNames &known) : TreeWalk(file) {
        for (const KnownNames::File &list : known.Files())
            if (list.name.ends_with(isForAll ? "lists/inboxMessages.json" : "lists/inboxV3Messages.json"))
                AddTypes(list.Tree(), false);
    }

    void Check(const Value &message) {
        Each(message, [&](std::string_view name, const Value &value) {
            if (name != key)
                Check(value);
            else if (!value.IsText() || !types.contains(value.AsText()))
                Report(Format("No message has the type {0}{1}", Json::Stringify(value),
                              SuggestionFrom(types, value.IsText() ? value.AsText() : "")));
        });
    }

private:
    void AddTypes(const Value &tree, bool areTypes) {
        if (tree.IsText() && areTypes)
            types.emplace(tree.AsText());
        else if (tree.IsDictionary())
            for (const auto &[name, value] : tree.AsDictionary())
                AddTypes(value, name == "inboxMessageType" || name == "additionalInboxMessageTypes");
        else if (tree.IsList())
            for (const Value &item : tree.AsList())
                AddTypes(item, areTypes);
    }

    const bool isForAll = file.IsIn("backend/inbox");
    const std::string_view key = isForAll ? "subType" : "dataType";
    NameSet types;
};

// Reports wrong names in campaigns, since such campaigns would never be offered.
class CampaignCheck : TreeWalk {
public:
    static bool IsFor(const KnownNames::File &file) { return file.IsIn("backend/campaigns"); }
    CampaignCheck(const KnownNames::File &file, const KnownNames &known, bool isStart)
        : TreeWalk(file), known(known), isStart(isStart) {}

    void Check(const Value &campaign) {
        Each(campaign, [&](std::string_view key, const Value &value) {
            if (key == "triggers")
                Each(value, [&](auto, const Value &trigger) { CheckTrigger(trigger); });
            else if (key == "bounds")
                Each(value, [&](std::string_view identifier, auto &&) { CheckIdentifier(identifier); });
            else if (key == "action" || key == "promotion")
                CheckAction(value, key == "action" ? "popups" : "older");
        });
    }

private:
    // Reports a trigger that neither the code nor a sequence of popups asks for.
    void CheckTrigger(const Value &trigger) const {
        const auto asksFor = [&](const KnownNames::File &other) {
            return !other.IsIn("backend/campaigns") && std::ranges::count(other.quoted, trigger.AsText()) > 0;
        };
        if (trigger.IsText() && !known.IsInCode(trigger.AsText()) && std::ranges::none_of(known.Files(), asksFor))
            Report(Format("No campaign comes at \"{0}\"{1}", trigger.AsText(), known.Suggestion(trigger.AsText())));
    }

    // Reports the name of a player's value, such as "unlockedLevelId", if the game never sends it. A campaign with
    // bounds for it would reach nobody.
    void CheckIdentifier(std::string_view name) const {
        if (!known.IsInCode(name) && known.UsesOf(name) < 2)
            Report(Format("The game doesn't tell \"{0}\" of its players{1}", name, known.Suggestion(name)));
    }

    void CheckAction(const Value &action, std::string_view popups) {
        Each(action, [&](std::string_view key, const Value &value) {
            if (key == "linkedAction")
                CheckAction(value, popups);
            else if (key == "type" && popups == "popups")
                CheckName("There is no kind of campaign", kinds, value);
            // At the start, the backend itself reports unknown popups.
            else if (key == "popup" && !isStart)
                CheckName("There is no popup", PopupsIn(popups), value);
        });
    }

    NameSet PopupsIn(std::string_view folder) const {
        NameSet popups;
        for (const KnownNames::File &file : known.Files())
            if (file.IsIn(Format("backend/campaigns/{0}", folder)))
                popups.insert(std::filesystem::path(file.name).stem());
        return popups;
    }

    void CheckName(std::string_view problem, const NameSet &names, const Value &name) const {
        if (name.IsText() && !names.contains(name.AsText()))
            Report(Format("{0} \"{1}\"{2}", problem, name.AsText(), SuggestionFrom(names, name.AsText())));
    }

    const KnownNames &known;
    const bool isStart;
    const NameSet kinds{std::string(gs::crm::v3::actions::CustomAction::TYPE),
                        std::string(gs::crm::v3::actions::SaleAction::TYPE),
                        std::string(gs::crm::v3::actions::XpromoAction::TYPE),
                        std::string(gs::crm::v3::actions::GiftAction::TYPE),
                        std::string(gs::crm::v3::actions::WebLinkAction::TYPE),
                        std::string(gs::crm::v3::actions::MapBadgeAction::TYPE),
                        std::string(TemplateSaleAction::TYPE)};
};

// Checks the changes of the configuration that producers make for all players at once.
class LiveChangeCheck : TreeWalk {
public:
    static bool IsFor(const KnownNames::File &file) {
        return file.IsIn("backend/config") || file.name == "backend/administration/actions.json";
    }
    LiveChangeCheck(const KnownNames::File &file, const KnownNames &) : TreeWalk(file) {}

    void Check(const Value &tree) {
        if (!file.IsIn("backend/config"))
            return CheckActions(tree);
        const std::string root = std::filesystem::path(file.name).stem();
        for (const Kelvane::CommonSdk::SettingSlip &slip : LiveChanges::FindSlipsInRoot(root, tree))
            Report(slip.ToString(), slip.path);
    }

private:
    void CheckActions(const Value &actions) {
        const std::vector<std::string> place = {"template", "templateInputs", "deltas"};
        Each(actions, [&](auto, const Value &action) {
            Value deltas = action;
            for (const std::string &step : place)
                deltas =
                    deltas.IsDictionary() && deltas.AsDictionary().Has(step) ? deltas.AsDictionary()[step] : Value();
            // The backend itself reports an invalid list of changes.
            if (!StandIns::IsDelta(deltas))
                return;
            for (const LiveChanges::Slip &slip : LiveChanges::FindSlips(deltas.AsList())) {
                std::vector<std::string> path = place;
                path.push_back(ToText(slip.change));
                Report(slip.problem, path);
            }
        });
    }
};

// Reports unknown ids of actions, cohorts and subpopulations. A modification or test with such an id changes nothing or
// reaches nobody.
class ReleaseCheck : TreeWalk {
public:
    static bool IsFor(const KnownNames::File &file) { return file.IsIn("backend/administration"); }
    ReleaseCheck(const KnownNames::File &file, const KnownNames &known)
        : TreeWalk(file), actions(IdsIn(known, "actions")), cohorts(IdsIn(known, "cohorts")),
          subpopulations(IdsIn(known, "subpopulations")) {}

    void Check(const Value &value) {
        Each(value, [&](std::string_view key, const Value &member) {
            if (key == "actions")
                CheckIds("There is no action", actions, member);
            else if (key == "cohorts")
                CheckIds("There is no cohort", cohorts, member);
            else if (key == "linkedSubpopulationId")
                CheckIds("There is no subpopulation", subpopulations, List{member});
            // The "template" of an action names no actions, cohorts or subpopulations.
            else if (key != "template")
                Check(member);
        });
    }

private:
    static NameSet IdsIn(const KnownNames &known, std::string_view kind) {
        NameSet ids;
        if (const KnownNames::File *const file = known.Find(Format("backend/administration/{0}.json", kind)))
            for (const auto &[id, record] : file->Tree().AsDictionary())
                ids.emplace(id);
        return ids;
    }
    void CheckIds(std::string_view problem, const NameSet &ids, const Value &named) {
        Each(named, [&](auto, const Value &item) {
            // In a trigger, each id stands in a dictionary beside its weight.
            const Value id = item.IsDictionary() ? ValueAt(item.AsDictionary(), "id") : item;
            if (id.IsText() && !id.AsText().empty() && !ids.contains(id.AsText()))
                Report(Format("{0} \"{1}\"{2}", problem, id.AsText(), SuggestionFrom(ids, id.AsText())));
        });
    }

    const NameSet actions, cohorts, subpopulations;
};

// Reports offers of an unknown type or for an unknown place, since they would never be made.
class OfferCheck : TreeWalk {
public:
    static bool IsFor(const KnownNames::File &file) { return file.Quotes({"surfacingLocations"}); }
    OfferCheck(const KnownNames::File &file, const KnownNames &known) : TreeWalk(file), places(PlacesIn(known)) {
        for (const EnumType::Item &kind : EnumType::Of(typeid(OfferType)).Items())
            if (kind.number != int32_t(OfferType::NONE))
                kinds.insert(kind.name);
    }

    void Check(const Value &value) {
        Each(value, [&](std::string_view key, const Value &member) {
            if (key == "offerType")
                CheckName("There is no kind of offers", kinds, member);
            else if (key == "surfacingLocations")
                Each(member,
                     [&](auto, const Value &place) { CheckName("There is no place for offers", places, place); });
            else
                Check(member);
        });
    }

private:
    // Returns all places for offers: those in the code, and those that the content itself defines.
    static NameSet PlacesIn(const KnownNames &known) {
        using Locations = OfferConstants::Locations;
        NameSet places = known.NamesBehind("location");
        for (const std::string_view place :
             {Locations::POST_GAME, Locations::BADGE, Locations::STORE, Locations::DESPERATE_BUY, Locations::PRE_LEVEL,
              Locations::PRE_LEVEL_OFFER_POPUP, Locations::TRY_AGAIN, Locations::WIN_LEVEL, Locations::DAILY_TAB})
            places.emplace(place);
        return places;
    }
    void CheckName(std::string_view problem, const NameSet &names, const Value &value) const {
        if (const std::string_view name = value.AsText(); !names.contains(name))
            Report(Format("{0} \"{1}\"{2}", problem, name, SuggestionFrom(names, name)));
    }

    NameSet kinds;
    const NameSet places;
};

// Reports misspelt keys in the configuration's roots and in the popups of campaigns, since the game reads much of these
// only later. Designers make up many keys there, so only one that is nearly a known key is reported.
class KeyCheck : TreeWalk {
public:
    static bool IsFor(const KnownNames::File &file) {
        return file.IsIn("roots") || file.IsIn("backend/config") || file.IsIn("campaigns/popups") ||
               file.IsIn("campaigns/older");
    }
    KeyCheck(const KnownNames::File &file, const KnownNames &known) : TreeWalk(file), known(known) {}

    void Check(const Value &value) {
        const bool namesAreFree = value.IsList() || IsTable(value);
        Each(value, [&](std::string_view key, const Value &member) {
            if (!namesAreFree && known.IsMisspelt(key))
                Report(Format("Nothing reads \"{0}\"{1}", key, known.Suggestion(key)));
            Check(member);
        });
    }

private:
    const KnownNames &known;
};

// Reports names of methods, classes, game modes and animated properties that exist nowhere. Calls and clips may go to
// any object, so it isn't checked whether the right class has the name.
class NameCheck : TreeWalk {
public:
    static bool IsFor(const KnownNames::File &file) {
        return file.Quotes({"animate", "assetType", "call", "funcName", "gameMode", "gsInterface", "methodName",
                            "modelType", "needs", "trackProgression", "typeNamespace"});
    }
    NameCheck(const KnownNames::File &file, const KnownNames &known) : TreeWalk(file), known(known) {}

    void Check(const Value &value) {
        // Beside a "template", a key such as "call" may be the name of a parameter.
        const bool isPlain = value.IsDictionary() && !value.AsDictionary().Has("template");
        Each(value, [&](std::string_view key, const Value &member) {
            if (isPlain && (key == "call" || key == "funcName" || key == "methodName"))
                return CheckName("There is no method", member.AsText());
            if (isPlain && key == "gameMode")
                return CheckName("There is no game mode", member.AsText());
            // Class names under these keys aren't checked when the file is loaded.
            if (isPlain && (key == "assetType" || key == "gsInterface" || key == "modelType" || key == "needs" ||
                            key == "trackProgression" || key == "typeNamespace"))
                return member.IsText() ? CheckClass(member.AsText())
                                       : Each(member, [&](auto, const Value &name) { CheckClass(name.AsText()); });
            if (key == "animate")
                return Each(member, [&](auto, const Value &object) {
                    Each(object, [&](std::string_view name, auto &&) { CheckName("Nothing can animate", name); });
                });
            if (key != "parameters")
                Check(member);
        });
    }

private:
    void CheckClass(std::string_view name) const {
        if (!known.IsInCode(name) && !Contains(quotedNames, name))
            Report(Format("There is no class \"{0}\"{1}", name, known.Suggestion(name)));
    }
    // Reports the unknown parts of a name such as "SpriteRenderer.color.a".
    void CheckName(std::string_view problem, std::string_view name) const {
        for (const std::string &part : Split(name, '.'))
            if (!known.IsInCode(part))
                Report(Format("{0} \"{1}\"{2}", problem, part, known.Suggestion(part)));
    }

    const KnownNames &known;
};

// Reports pieces that share a key in the workbench, since the key can pick only one of them.
class HotKeyCheck : TreeWalk {
public:
    static bool IsFor(const KnownNames::File &file) { return file.Quotes({"keyActionMappings"}); }
    HotKeyCheck(const KnownNames::File &file, const KnownNames &) : TreeWalk(file) {
        for (size_t i = 1; i + 1 < file.quoted.size(); ++i)
            if (file.quoted[i - 1] == "keyCodeStart")
                taken.insert(std::string(file.quoted[i]) + (file.quoted[i + 1] == "keyModifier" ? "+" : ""));
    }

    void Check(const Value &value) {
        std::map<std::string, std::string_view> users;
        Each(value, [&](std::string_view, const Value &member) {
            const Value *const key = member.IsDictionary() ? member.AsDictionary().Find("keyInfo") : nullptr;
            const Value *const param = key ? member.AsDictionary().Find("param") : nullptr;
            if (!param)
                return Check(member);
            if (const auto [user, isNew] = users.try_emplace(Json::Stringify(*key), param->AsText()); !isNew)
                Report(
                    Format("\"{0}\" has the key of \"{1}\"{2}", param->AsText(), user->second,
                           FreeLetters(ALPHABET.substr(0, 26), [&](auto &letter) { return taken.contains(letter); })));
        });
    }

private:
    // The keys in use, such as "B", or "B+" if another key, such as Control, has to be held with it.
    std::set<std::string> taken;
};

template <typename Check, typename... More>
void CheckTree(const KnownNames::File &file, const KnownNames &known, const More &...more) {
    if (!Check::IsFor(file) || file.Tree().IsNull())
        return;
    try {
        Check(file, known, more...).Check(file.Tree());
    } catch (const Error &) {
        // The file has another structure than expected; the code that loads it reports that.
    }
}

void CheckOwnRoots(const KnownNames &known) {
    for (const auto &[name, slip] : LiveChanges::FindSlipsInOwnRoots())
        if (const KnownNames::File *const file = known.Find(name))
            file->Report(Json::LineOf(file->text, slip.path), slip.problem);
    for (const KnownNames::File &file : known.Files())
        CheckTree<KeyCheck>(file, known);
}

// Looks for slips that only the whole level shows. Skips levels whose files have reported slips, since these may make
// more look wrong.
void CheckLevel(const MatchGame::AbstractLevelDefinition &level) {
    ContentLoader &content = ContentLoader::Current();
    const Ref<MatchGame::BoardStateDefinition> board = level.ActiveBoardState();
    if (content.HasProblems(level) || (board && content.HasProblems(*board)) || !level.Check(content))
        return;
    for (const MatchGame::LevelDoubt &doubt : level.FindDoubts())
        content.ReportProblem(*doubt.asset, doubt.path, doubt.text);
}

// Loads all assets as the game does, which reports their slips, and unloads them again.
void CheckAssets(const KnownNames &known) {
    // The unknown letters that were reported so far. Many levels share a legend, so each letter is reported only once.
    std::set<std::string> lackingLetters;
    const ProblemListener listener([&](const std::string &problem) {
        const size_t letter = problem.find("a letter that stands for nothing");
        // An unknown letter is reported only once, for the first level that has it. The game still reports it for other
        // levels when it opens them.
        if (letter != problem.npos && !lackingLetters.insert(problem.substr(letter)).second)
            return;
        // CheckTexts() has reported duplicate keys already, with their places.
        if (!problem.starts_with("Duplicate Key Detected"))
            known.Report(problem);
        // Keeps the game from reporting this problem again when it loads the file.
        ToldProblems().insert(problem);
    });
    // Files in these folders are only parsed: they are no assets, or the players' program lacks their classes. Files in
    // "roots" folders are only parsed, too, since they are read at the start anyway.
    std::vector<std::string_view> others = {"backend/", "configuration/", "kv-settings/", "phone/achievements"};
    if (!PlayTours)
        others.insert(others.end(), {"demos/", "pexlar/", "scenes/Editor", "scenes/demos/"});
    for (const KnownNames::File &file : known.Files()) {
        const auto isIn = [&](std::string_view start) { return file.name.starts_with(start); };
        if (file.IsIn("roots") || std::ranges::any_of(others, isIn))
            file.Tree();
        else
            try {
                const Ref<DataAsset> asset = ContentLoader::Current().Load(file.name.substr(0, file.name.rfind('.')));
                if (const auto *const level = dynamic_cast<const MatchGame::AbstractLevelDefinition *>(asset.Get()))
                    CheckLevel(*level);
                const auto *const board = dynamic_cast<const PuzzleGame::Match3BoardState *>(asset.Get());
                if (board && !file.HasSlips())
                    board->Check(ContentLoader::Current());
            } catch (const Error &error) {
                // Another slip may have caused this error, so it is only reported if there is none.
                if (known.Slips().empty())
                    file.Report(1, error.Message());
            }
    }
    ContentLoader::Current().Unload("");
    ContentLoader::Current().FreeUnloaded();
}

void CheckAll(const KnownNames &known, const std::set<std::string> &changed) {
    const bool isStart = changed.empty();
    const NameSet gathered = known.NamesBehind("gather"), badges = known.NamesBehind("badgeModel");
    NameSet products, items, parts;
    for (const KnownNames::File &file : known.Files()) {
        if (file.Quotes({"ListPart"}))
            parts.insert(file.ListName());
        if (file.Quotes({"StoreConfigHandler"}))
            products.insert(file.quoted.begin(), file.quoted.end());
        if (file.IsIn("economy/storeitem"))
            items.insert(file.quoted.begin(), file.quoted.end());
    }
    std::map<std::string, std::map<std::string_view, const KnownNames::File *>> textsByLanguage;
    Ids ids;
    // LiveChangeCheck applies the live changes to the roots, so it needs all roots to be readable.
    const bool areRootsSound = std::ranges::none_of(
        known.Files(), [](const KnownNames::File &file) { return file.IsIn("roots") && file.Tree().IsNull(); });
    // These go through all files, since a changed file may have the key or id of an unchanged one.
    for (const KnownNames::File *const file : known.FilesByAge()) {
        if (file->IsIn("texts"))
            CheckTexts(*file, textsByLanguage[std::filesystem::path(file->name).stem()]);
        CheckIds(*file, ids);
    }
    for (const KnownNames::File &file : known.Files()) {
        if (!isStart && !changed.contains(file.name))
            continue;
        if (!isStart)
            file.Tree();
        CheckPaths(file, known);
        CheckLists(file, gathered, parts);
        CheckBadges(file, known, badges);
        CheckKeys(file);
        CheckTree<HotKeyCheck>(file, known);
        CheckTree<NameCheck>(file, known);
        CheckTree<OfferCheck>(file, known);
        CheckProducts(file, products);
        CheckTree<ItemCheck>(file, known, items);
        CheckTree<CampaignCheck>(file, known, isStart);
        if (isStart && areRootsSound)
            CheckTree<LiveChangeCheck>(file, known);
        CheckTree<ReleaseCheck>(file, known);
        CheckTree<MessageCheck>(file, known);
        CheckAmounts(file);
        CheckTree<RewardCheck>(file, known);
    }
    // Only at the start: later checks may run in another thread, but loaded assets belong to the main thread.
    if (isStart) {
        CheckOwnRoots(known);
        CheckAssets(known);
    }
    CheckCalendar(known, isStart);
    CheckUses(known, "text", known.NamesBehind("Key", "texts/en_us.json"), changed);
    CheckUses(known, "picture", known.NamesBehind("key", "lists/sprites.json"), changed);
    CheckUses(known, "template", known.NamesBehind("templateType"), changed);
    for (const KnownNames::File &file : known.Files())
        if (isStart || changed.contains(file.name))
            CheckPopups(file, ids);
}

}

std::vector<std::string> FindSlips(const std::set<std::string> &changed) {
    try {
        const KnownNames known;
        if (known.IsWhole() || !changed.empty())
            CheckAll(known, changed);
        return known.Slips();
    } catch (const std::exception &error) {
        return {Format("The content can't be checked: {0}", error.what())};
    }
}

void CheckContent() {
    const std::vector<std::string> slips = FindSlips();
    SystemMemory::ReturnFree();
    for (const std::string &slip : slips) {
        ToldProblems().erase(slip);
        Console::ContentError(slip);
        ToldProblems().insert(slip);
    }
}

void CheckChangedContent() {
    // The players' program lacks the workbench's classes and so checks less: its result has a file of its own.
    const std::filesystem::path soundContent = Folders::Cache() / (PlayTours ? "sound-content" : "sound-game-content");
    // A new program counts as a change, too, since the names in its code are part of the check.
    int64_t program = 0;
    FileMemory::IsFile("/proc/self/exe", &program);
    const std::string content =
        Format("{0} {1} {2}", ContentFiles().digest, program, ToCanonicalPath(ContentFolder()).string());
    if (FileMemory::Read(soundContent, 0) == content)
        return;
    CheckContent();
    if (!ToldProblems().empty())
        return;
    try {
        WriteFile(soundContent, content);
    } catch (const FileError &) {
        // Ignores the failure: without this file, the next start only repeats the check.
    }
}

}
