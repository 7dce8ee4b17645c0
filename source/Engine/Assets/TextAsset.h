#pragma once

#include "Foundation/Asset.h"

#include <vector>

namespace Norvex {

// A text of several lines that designers write and tools read: notes, lists of paths. Any other file of the content is
// one too, as it stands now: it is named with its extension, "configuration/roots/game.json".
class TextAsset : public DataAsset {
public:
    std::string Text() const;
    std::vector<std::string> Lines() const;
    void SetLines(std::vector<std::string> newLines) { lines = std::move(newLines); }

    static void Describe(TypeDescription<TextAsset> type);

private:
    std::vector<std::string> lines;
};

}
