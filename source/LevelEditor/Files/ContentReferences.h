#pragma once

#include "Foundation/Value.h"

#include <optional>
#include <string>
#include <string_view>

namespace LevelEditor {

// The name of an asset, of a part of one, or of a folder, as content refers to it: as a whole text or key,
// "levels/057", or with more after it for something inside, "levels/057#board".
class ContentName {
public:
    enum class Kind { Asset, Part, Folder };

    ContentName(std::string identifier, Kind kind) : identifier(std::move(identifier)), kind(kind) {}

    const std::string &Identifier() const { return identifier; }
    bool IsPart() const { return kind == Kind::Part; }
    // Whether the text may contain the name: a quick check, which doesn't parse the JSON.
    bool MayBeIn(std::string_view json) const;
    bool IsIn(const Value &tree) const;
    // The tree with the new name in place of the old one; empty if the old one doesn't occur. In a part's own file, its
    // short name "#board" counts too.
    std::optional<Value> Renamed(const Value &tree, std::string_view newIdentifier, bool isOwnFile = false) const;

private:
    // Whether a folder's name alone is a reference. Without a slash it may be any word, such as "levels", unless the
    // key asks for a bundle.
    bool IsClear(std::string_view key) const;
    std::optional<std::string> Rename(std::string_view text, std::string_view key, std::string_view newIdentifier,
                                      bool isOwnFile) const;

    const std::string identifier;
    const Kind kind;
};

}
