#pragma once

#include "Foundation/Value.h"

#include <optional>
#include <string>
#include <string_view>

namespace LevelEditor {

// The name of an asset, of a part of an asset, or of a folder, by which content refers to it. It stands there as a
// whole text or key, such as "levels/057", or is followed by something inside, such as "levels/057#board".
class ContentName {
public:
    enum class Kind { Asset, Part, Folder };

    ContentName(std::string identifier, Kind kind) : identifier(std::move(identifier)), kind(kind) {}

    const std::string &Identifier() const { return identifier; }
    bool IsPart() const { return kind == Kind::Part; }
    // Whether the text may contain the name: a quick check, which doesn't parse the JSON.
    bool MayBeIn(std::string_view json) const;
    bool IsIn(const Value &tree) const;
    // The tree with the new name in place of the old one; empty if the old one doesn't occur. 'isOwnFile' means that
    // the tree is the file of the part itself, where its short name, such as "#board", counts too.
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
