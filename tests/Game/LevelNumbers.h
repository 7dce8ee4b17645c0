#pragma once

#include <algorithm>
#include <filesystem>
#include <string>
#include <vector>

// The numbers of all levels that have a file, ascending.
inline std::vector<int> LevelNumbers() {
    std::vector<int> numbers;
    for (const auto &file : std::filesystem::directory_iterator("content/levels")) {
        const std::string name = file.path().stem();
        if (file.path().extension() == ".json" && name.find_first_not_of("0123456789") == std::string::npos)
            numbers.push_back(std::stoi(name));
    }
    std::ranges::sort(numbers);
    return numbers;
}
