#pragma once

#include "Foundation/Asset.h"

#include <vector>

namespace Norvex {

// A text of several lines that designers write and tools read: notes, lists of paths.
class TextAsset : public DataAsset {
public:
    std::string Text() const;
    const std::vector<std::string> &Lines() const { return lines; }
    void SetLines(std::vector<std::string> newLines) { lines = std::move(newLines); }

    static void Describe(TypeDescription<TextAsset> type);

private:
    std::vector<std::string> lines;
};

}
