#pragma once

#include <string>
#include <string_view>

// Functions of the computer's desktop that the workbench uses.
namespace LevelEditor {

class OpenInFileBrowser {
public:
    // Shows the folder; for a file, the folder that it lies in.
    static void Open(const std::string &path);
};

class LayoutUtility {
public:
    // Always empty, as there are no layout files.
    static std::string DefaultLayoutsPath() { return ""; }
};

namespace PexlarUtils {
inline void TextToSpeech(std::string_view, std::string_view = {}) {}
inline void RunCommand(std::string_view) {}
}

}
