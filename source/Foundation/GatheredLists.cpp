/*
 * Replaces the {"gather": name} entries in the lists of a tree by the entries of all part files
 * with that name, and can later tell which file a place in the filled tree came from. Gather walks
 * the tree; at a list with such an entry, Fill asks FindParts for the parts, which ReadPart loads
 * and checks. For each filled list, `lists` records its path and the origin of its items. OriginOf
 * reads these records, so it has to be called after Gather to have an effect.
 */
#include "Foundation/GatheredLists.h"

#include "Foundation/AssetLoader.h"
#include "Foundation/Describe.h"
#include "Foundation/Json.h"
#include "Foundation/Numbers.h"
#include "Foundation/RememberedTexts.h"
#include "Foundation/Suggestions.h"

#include <algorithm>

namespace Foundation {

namespace {

// The main asset of a file with entries for a gathered list. It reads nothing, as GatheredLists reads the entries
// itself. But without it, the loader wouldn't load the file's other assets, such as "#shop".
class ListPart final : public DataAsset {
public:
    static void Describe(TypeDescription<ListPart> type) { type.Base<DataAsset>(); }

protected:
    void ReadFrom(const Dictionary &, ReadContext &) override {}
};
DESCRIBED_TYPE(ListPart, "Foundation.ListPart")

// The list's name in a {"gather": ...} entry; null for an ordinary entry.
const Value *GatheredName(const Value &entry) {
    // A dictionary with further keys beside "gather" stays an ordinary entry. The returned pointer
    // leads into `entry` and lives no longer than that.
    if (!entry.IsDictionary() || entry.AsDictionary().Count() != 1)
        return nullptr;
    const Value *name = entry.AsDictionary().Find("gather");
    return name && name->IsText() ? name : nullptr;
}

// Expands "#shop" to "store/lists/popups#shop". Colours begin with "#" too, but name no part of the file.
void NameOwnParts(Value &value, const std::string &file, const Dictionary &content) {
    // Changes texts in place at any depth; keys stay as they are.
    if (value.IsList()) {
        for (Value &item : value.AsList())
            NameOwnParts(item, file, content);
    } else if (value.IsDictionary()) {
        for (const auto &[key, item] : value.AsDictionary())
            NameOwnParts(item, file, content);
    } else if (value.IsText() && value.AsText().starts_with('#') && content.Has(value.AsText())) {
        value = file + std::string(value.AsText());
    }
}

// What is wrong with one field of a part; empty if nothing is.
std::string_view FaultOfListField(std::string_view key, const Value &value) {
    if (key == "order")
        return value.IsNumber() ? "" : "Expected a number";
    if (key == "entries")
        return value.IsList() ? "" : "Expected a list";
    if (key == "needs")
        return value.IsText() ? "" : "Expected the full name of a class";
    // Keys with a "#" are the file's other parts. A misspelt "type" isn't reported here, since the loader does that.
    const bool isKnown = key.starts_with('#') || EditDistance(key, "type", 1) <= 1;
    return isKnown ? "" : "A ListPart has only \"order\", \"needs\" and \"entries\"";
}

}

// Meant for a single call of Gather, since it holds references to the arguments.
class GatheredLists::Gatherer {
public:
    Gatherer(std::vector<GatheredList> &lists, const AssetLoader &loader, const Report &report)
        : lists(lists), loader(loader), report(report) {}

    void Walk(const Value &value) {
        if (value.IsDictionary()) {
            for (const auto &[key, item] : value.AsDictionary())
                WalkInto(std::string(key), item);
        } else if (value.IsList()) {
            WalkList(value.AsList());
        }
    }

private:
    struct Part {
        std::string file;
        double order;
        List entries;
    };

    // The step stays on `path` while the value is walked, so Fill can take the path of its list
    // from there.
    void WalkInto(std::string step, const Value &value) {
        path.push_back(std::move(step));
        Walk(value);
        path.pop_back();
    }

    void WalkList(const List &list) {
        // A list that gathers is filled but not walked further, so a "gather" deeper inside its
        // entries isn't expanded. It also means that one walk records no list within another, and
        // OriginOf can stop at the first that fits.
        if (std::ranges::any_of(list.Items(), GatheredName))
            return Fill(list);
        for (size_t index = 0; index < list.Count(); ++index)
            WalkInto(std::to_string(index), list[index]);
    }

    void Fill(const List &list) {
        // The list is refilled in place, so its entries are copied first. The names found below
        // point into this copy.
        const std::vector<Value> written(list.Items().begin(), list.Items().end());
        list.Clear();
        // The reference stays valid because nothing else is added to `lists` before Fill returns.
        GatheredList &gathered = lists.emplace_back(GatheredList{path, {}, {}});
        // Keeps both in step, so that gathered.entries[i] is the origin of item i. If the middle
        // one of three entries gathers a part with two, the list gets four items: entry 0 of the
        // file, entries 0 and 1 of the part, and entry 2 of the file.
        const auto append = [&](const Value &entry, std::optional<size_t> part, size_t index) {
            gathered.entries.push_back({part, index});
            list.Add(entry);
        };
        for (size_t index = 0; index < written.size(); ++index) {
            const Value *name = GatheredName(written[index]);
            if (!name) {
                append(written[index], std::nullopt, index);
                continue;
            }
            for (const Part &part : FindParts(name->AsText())) {
                gathered.parts.push_back(part.file);
                for (size_t inPart = 0; inPart < part.entries.Count(); ++inPart)
                    append(part.entries[inPart], gathered.parts.size() - 1, inPart);
            }
        }
    }

    std::vector<Part> FindParts(std::string_view name) const {
        std::vector<Part> parts;
        for (const std::string &folder : loader.FoldersWith(std::string(name) + ".json"))
            if (std::optional<Part> part = ReadPart(folder + "/" + std::string(name)))
                parts.push_back(std::move(*part));
        // Parts with the same order stay in the order in which the loader gave their folders.
        std::ranges::stable_sort(parts, {}, &Part::order);
        return parts;
    }

    std::optional<Part> ReadPart(const std::string &partFile) const {
        const std::optional<std::string> text = loader.LoadText(partFile + ".json");
        if (!text)
            return std::nullopt;
        // Shared by all Gatherers and never destroyed. Parts are added after all checks, so one
        // that was refused is checked and reported again the next time.
        static auto &remembered = *new RememberedTexts<Part>;
        if (const Part *known = remembered.Find(partFile, *text))
            return *known;
        // A faulty part is left out as a whole, while the others are still gathered.
        const auto refuse = [&](int line, const std::string &problem) {
            report(partFile, line, problem);
            return std::nullopt;
        };
        Value tree;
        try {
            tree = Json::Parse(*text);
        } catch (const JsonError &error) {
            return refuse(error.Line(), error.Problem());
        }
        // Anything but a dictionary counts as an empty one and is refused below, as it has no
        // "entries".
        const Dictionary content = tree.IsDictionary() ? tree.AsDictionary() : Dictionary();
        for (const auto &[key, value] : content)
            if (const std::string_view fault = FaultOfListField(key, value); !fault.empty())
                return refuse(Json::LineOf(*text, {std::string(key)}), std::string(key) + ": " + std::string(fault));

        if (!content.Has("entries"))
            return refuse(1, "Expected a ListPart with \"entries\"");

        // The part is skipped if the class that it needs is missing: not every program has all modules.
        if (const Value *needed = content.Find("needs"); needed && !Type::Find(needed->AsText()))
            return std::nullopt;

        // Comes before the part is built and remembered, so that the full names are kept with it.
        NameOwnParts(content["entries"], partFile, content);
        const Value *order = content.Find("order");
        Part part{partFile, order ? Convert<double>(*order) : 0, content["entries"].AsList()};
        remembered.Add(partFile, *text, part);
        return part;
    }

    std::vector<GatheredList> &lists;
    const AssetLoader &loader;
    const Report &report;
    // The path of the value that is being walked.
    std::vector<std::string> path;
};

// Changes the lists inside `tree` although the reference is const. Further calls add to `lists`.
void GatheredLists::Gather(const Dictionary &tree, const AssetLoader &loader, const Report &report) {
    Gatherer(lists, loader, report).Walk(tree);
}

// Finds the filled list on the path and replaces the index after it. If item 2 of the list at
// "popups" is entry 1 of a part, then popups, 2, title becomes entries, 1, title in the part's
// file. An entry written in the list itself keeps file and list path and gets its old index back.
GatheredLists::Origin GatheredLists::OriginOf(Origin inTree) const {
    for (const GatheredList &list : lists) {
        const auto [own, rest] = std::ranges::mismatch(list.pathInTree, inTree.path);
        // The path must lead to something inside the list; the path of the list itself needs no
        // change.
        if (own != list.pathInTree.end() || rest == inTree.path.end())
            continue;
        const size_t index = TryParse<size_t>(*rest).value_or(list.entries.size());
        // A step that is no index, or one past the end, leaves the place as it was given.
        if (index >= list.entries.size())
            break;
        const GatheredList::Entry &entry = list.entries[index];
        Origin origin =
            entry.part ? Origin{list.parts[*entry.part], {"entries"}} : Origin{inTree.file, list.pathInTree};
        origin.path.push_back(std::to_string(entry.index));
        origin.path.insert(origin.path.end(), rest + 1, inTree.path.end());
        return origin;
    }
    return inTree;
}

}
