#pragma once

#include "Foundation/Value.h"

#include <functional>
#include <optional>
#include <string>
#include <vector>

namespace Foundation {

class AssetLoader;

// Lets every folder of the content add to a list in a common file without editing it. In any list of any file, an entry
//
//     {"gather": "lists/popups"}
//
// stands for the entries of all files FOLDER/lists/popups.json, however deep the folder lies:
//
//     {"type": "ListPart", "order": -10, "entries": ["#shop"], "#shop": {"type": "PopupDefinition", ...}}
//
// They come by their "order", which is 0 unless given, and then by their paths. Entries are taken as if they had been
// written in the common file, but "#shop" still means the part of their own. No entry of such a list gathers in turn.
//
// One of these serves one common file, and remembers where each of its entries was written.
class GatheredLists {
public:
    // A value in a file: the file's identifier, and the keys and indices that lead to the value.
    struct Origin {
        std::string file;
        std::vector<std::string> path;
    };
    using Report = std::function<void(const std::string &file, int line, const std::string &problem)>;

    // Puts the entries into the tree of the file, which shares them with others. A part that is faulty is reported and
    // left out.
    void Gather(const Dictionary &tree, const AssetLoader &loader, const Report &report);
    // Where a value of the finished tree was written.
    Origin OriginOf(Origin inTree) const;

private:
    class Gatherer;

    // One that has gathered. There are thousands of entries, and few are ever asked for.
    struct GatheredList {
        struct Entry {
            // Of the parts; none for the common file itself.
            std::optional<size_t> part;
            size_t index;
        };
        std::vector<std::string> pathInTree;
        std::vector<std::string> parts;
        std::vector<Entry> entries;
    };
    std::vector<GatheredList> lists;
};

}
