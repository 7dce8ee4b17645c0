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
// The files are sorted by "order", which is 0 by default, then by path. Their entries are read as if they stood in the
// common file, but "#shop" means the part in their own file. They can't gather further lists.
//
// A GatheredLists object belongs to one common file, and remembers where each entry was written.
class GatheredLists {
public:
    // A value in a file: the file's identifier, and the keys and indices that lead to the value.
    struct Origin {
        std::string file;
        std::vector<std::string> path;
    };
    using Report = std::function<void(const std::string &file, int line, const std::string &problem)>;

    // Puts the gathered entries into the tree of the common file. Don't change them there, since other trees may share
    // them. A faulty file is reported and left out.
    void Gather(const Dictionary &tree, const AssetLoader &loader, const Report &report);
    // Returns where a value was written. inTree is its place in the tree after Gather.
    Origin OriginOf(Origin inTree) const;

private:
    class Gatherer;

    // A list with gathered entries. The origin of each entry is stored compactly, since there are thousands of entries,
    // and their origins are seldom asked for.
    struct GatheredList {
        struct Entry {
            // The index in `parts`; nullopt for an entry of the common file itself.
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
