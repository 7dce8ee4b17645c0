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

// Tests of all levels run in this many parts, not one for each level, since the levels of a part load common assets
// only once.
constexpr int sharesOfLevels = 10;
inline std::vector<int> LevelsOfShare(int share) {
    std::vector<int> numbers = LevelNumbers();
    std::erase_if(numbers, [share](int number) { return number % sharesOfLevels != share; });
    return numbers;
}
