#pragma once

#include "MatchGame/Board/BoardDefinition.h"

#include "Hostside/Scene/ContentLoader.h"

namespace Tarrowby {

// The entry with this name in one of the lists of the board's rules, or null.
template <typename T>
Ref<T> PieceNamed(std::string_view name, const std::vector<Ref<T>> MatchGame::BoardDefinition::*list) {
    const auto rules = ContentLoader::Current().Load<MatchGame::BoardDefinition>("board/Rules");
    const auto found = std::ranges::find((*rules).*list, name, [](const Ref<T> &each) { return each->Name(); });
    return found == ((*rules).*list).end() ? nullptr : *found;
}

inline Ref<MatchGame::BlockDefinition> BlockNamed(std::string_view name) {
    return PieceNamed(name, &MatchGame::BoardDefinition::blockDefinitions);
}
inline Ref<MatchGame::BlockDetector> GoalNamed(std::string_view name) {
    return PieceNamed(name, &MatchGame::BoardDefinition::blockDetectors);
}

}
