#pragma once

#include "Foundation/Value.h"

#include <optional>
#include <string>
#include <string_view>

namespace LevelEditor {

// The name of an asset, a part of one, or a folder. Finds and renames references to it and to what it contains: for
// "levels/057", also "levels/057#board".
class ContentName {
public:
    enum class Kind { Asset, Part, Folder };

    ContentName(std::string identifier, Kind kind) : identifier(std::move(identifier)), kind(kind) {}

    const std::string &Identifier() const { return identifier; }
    bool IsPart() const { return kind == Kind::Part; }
    // Whether the text may contain the name: a quick check, which doesn't parse the JSON.
    bool MayBeIn(std::string_view json) const;
    bool IsIn(const Value &tree) const;
    // The tree with the new name in place of the old one; nullopt if the old one doesn't occur. With isOwnFile, the
    // tree is the part's own file, where its short name, such as "#board", counts too.
    std::optional<Value> Renamed(const Value &tree, std::string_view newIdentifier, bool isOwnFile = false) const;

private:
    // Whether a text that is only the folder's name refers to the folder. A name without a slash, such as "levels", may
    // be any word, so it only counts if the key asks for a bundle.
    bool IsClear(std::string_view key) const;
    std::optional<std::string> Rename(std::string_view text, std::string_view key, std::string_view newIdentifier,
                                      bool isOwnFile) const;

    const std::string identifier;
    const Kind kind;
};

}
