#pragma once

#include "Foundation/Value.h"

#include <optional>
#include <string>
#include <string_view>

namespace LevelEditor {

// How content names an asset, a part of one, or a folder: as a whole text or key, "levels/057", with more behind it
// where that lies inside, "levels/057#board".
class ContentName {
public:
    enum class Kind { Asset, Part, Folder };

    ContentName(std::string identifier, Kind kind) : identifier(std::move(identifier)), kind(kind) {}

    const std::string &Identifier() const { return identifier; }
    bool IsPart() const { return kind == Kind::Part; }
    // Whether a file may name it at all, without reading its tree.
    bool MayBeIn(std::string_view json) const;
    bool IsIn(const Value &tree) const;
    // The tree with the new name in all these places; none where there are none. Within the own file of a part, its
    // short name "#board" counts too.
    std::optional<Value> Renamed(const Value &tree, std::string_view newIdentifier, bool isOwnFile = false) const;

private:
    // Of a folder's whole name: without a slash it is a word like others, such as "levels", unless a bundle is asked
    // for.
    bool IsClear(std::string_view key) const;
    std::optional<std::string> Rename(std::string_view text, std::string_view key, std::string_view newIdentifier,
                                      bool isOwnFile) const;

    const std::string identifier;
    const Kind kind;
};

}
