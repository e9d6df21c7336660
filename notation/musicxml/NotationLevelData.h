#pragma once

#include <map>
#include <optional>

#include "notation/Xml.h"
#include "shared/LevelTypeEnum.h"

namespace Kelvaro::Notation {

/// Names a level with notes, and holds the clef, key and time that its MusicXML must have.
struct NotationLevelData {
    using LevelTypeEnum = SharedUtil::LevelTypeEnum;
    enum class LevelFileTypeEnum { MIDI, PNG, NOTATION_SVG, NOTATION_MUSICXML };

    LevelTypeEnum levelType{};
    std::string songPath, songPart, songName;
    std::string customLevelPath;  // in place of the folder of its kind

    std::string clefShape;
    int clefLine = 0;
    int beatCount = 0, meterUnit = 0;
    int fifths = 0;
    int divisions = 0;  // of a quarter note

    int levelNr = -1;
    std::string svgSettingsName;
    std::pair<int, int> measureRange{0, 0};

    void SetNotationData(std::string shape, int line, int beats, int unit, int keyFifths,
                         int quarterDivisions);
    bool EqualTo(LevelTypeEnum type, const std::string& path, const std::string& part,
                 const std::string& name) const {
        return levelType == type && songPath == path && songPart == part && songName == name;
    }

    // Where its files are.

    static std::string LevelPathByLevelType(LevelTypeEnum type);
    bool HasCustomLevelPath() const { return !customLevelPath.empty(); }
    std::string levelPath() const {
        return HasCustomLevelPath() ? customLevelPath : LevelPathByLevelType(levelType);
    }
    std::string path() const {
        return songPath + "/" + levelPath() + (songPart.empty() ? "" : "/" + songPart);
    }
    std::string ResourcePathByFileType(LevelFileTypeEnum) const { return path(); }

    // The number that a file's name begins with, as in "12 Rhythm"; none, or -1, where it has none.

    static std::optional<std::string> NumberStrFromFileName(const std::string& name);
    static int NumberFromStr(const std::optional<std::string>& text) {
        return wholeNumber(text.value_or("")).value_or(-1);
    }
    static int NumberFromFileName(const std::string& name) {
        return NumberFromStr(NumberStrFromFileName(name));
    }
    static std::vector<int> NumberFromFileNames(const std::vector<std::string>& names);
    static bool IsValidNumber(int number) { return number >= 0; }
    static bool IsValidNumberStr(const std::string& text) { return IsValidNumber(NumberFromStr(text)); }
    static bool HasZeroInFront(const std::string& text) { return text.starts_with('0'); }

    // Its MusicXML.

    /// Writes its values over those of the score; what the score lacks isn't added.
    void ConvertMusicXmlDocument(pugi::xml_document& score) const;
    bool CompareMusicXmlDocumentAttributesNode(pugi::xml_node attributes) const;
    /// The score has attributes, and all of them agree.
    bool CompareMusicXmlDocumentAttributesNodes(const pugi::xml_document& score) const;

private:
    /// Each with its path below an "attributes" element.
    std::map<std::string, std::string> values() const;
};

struct NotationLevelItemData {
    int notesTotal = 0, sharpsTotal = 0;
    std::map<std::string, std::vector<int>> noteTypeCount;
};

}  // namespace Kelvaro::Notation
