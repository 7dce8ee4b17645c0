/*
 * Searches a JSON tree for references to one asset, part or folder, and rewrites them to a new
 * name. Renamed walks the tree and hands each text and dictionary key to Rename, which judges by
 * what follows the identifier whether it is a reference. IsIn uses the same walk, so searching and
 * renaming agree on what counts. The given tree stays as it is; the result is a copy.
 */
#include "LevelEditor/Files/ContentReferences.h"

#include "Foundation/Text.h"

namespace LevelEditor {

// Compares only the beginning of a text, so "levels/05" is also found in "levels/057". A yes has
// to be confirmed with IsIn or Renamed.
bool ContentName::MayBeIn(std::string_view json) const { return Contains(json, "\"" + identifier); }

bool ContentName::IsIn(const Value &tree) const { return Renamed(tree, identifier).has_value(); }

// A list passes its own key on to its items: "levels" counts in {"bundle": ["levels"]}, but not in
// {"title": "levels"}.
bool ContentName::IsClear(std::string_view key) const {
    return Contains(identifier, "/") || EndsWithIgnoringCase(key, "bundle");
}

std::optional<std::string> ContentName::Rename(std::string_view text, std::string_view key,
                                               std::string_view newIdentifier, bool isOwnFile) const {
    // With isOwnFile, both identifiers must contain a '#', since substr throws if find returns
    // npos.
    if (isOwnFile && text == std::string_view(identifier).substr(identifier.find('#')))
        return std::string(newIdentifier.substr(newIdentifier.find('#')));
    if (!text.starts_with(identifier))
        return std::nullopt;
    const std::string_view rest = text.substr(identifier.size());
    // For the asset "levels/057", the text "levels/057#board" leaves "#board" and counts, while
    // "levels/0571" leaves "1" and doesn't. A part has to match as a whole.
    const bool isMeant = rest.empty()           ? kind != Kind::Folder || IsClear(key)
                         : kind == Kind::Folder ? rest.starts_with('/')
                         : kind == Kind::Asset  ? rest.starts_with('#') || rest == ".json"
                                                : false;
    return isMeant ? std::optional(std::string(newIdentifier).append(rest)) : std::nullopt;
}

std::optional<Value> ContentName::Renamed(const Value &tree, std::string_view newIdentifier, bool isOwnFile) const {
    // Returns a renamed copy of the value, or nothing if the name isn't in it: the original value is then kept.
    const auto visit = [&](const auto &self, const Value &value, std::string_view key) -> std::optional<Value> {
        if (value.IsText()) {
            const auto text = Rename(value.AsText(), key, newIdentifier, isOwnFile);
            return text ? std::optional<Value>(*text) : std::nullopt;
        }
        bool isRenamed = false;
        if (value.IsList()) {
            List renamed;
            for (const Value &item : value.AsList()) {
                const std::optional<Value> changed = self(self, item, key);
                isRenamed |= changed.has_value();
                renamed.Add(changed.value_or(item));
            }
            return isRenamed ? std::optional<Value>(renamed) : std::nullopt;
        }
        if (value.IsDictionary()) {
            Dictionary renamed;
            for (const auto &[name, item] : value.AsDictionary()) {
                // The empty key means that a dictionary key which is just a folder's name without
                // a slash is left alone.
                const std::optional<std::string> newName = Rename(name, "", newIdentifier, isOwnFile);
                const std::optional<Value> changed = self(self, item, name);
                isRenamed |= newName || changed;
                renamed.Set(newName.value_or(std::string(name)), changed.value_or(item));
            }
            return isRenamed ? std::optional<Value>(renamed) : std::nullopt;
        }
        return std::nullopt;
    };
    return visit(visit, tree, "");
}

}
