#pragma once

#include "Foundation/Asset.h"

#include <vector>

namespace Norvex {

// A text of several lines that designers write and tools read: notes, lists of paths. Any other content file can be
// read in the same way, by its name with the extension: "configuration/roots/game.json".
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
