/*
 * Sets up a scene with a camera, a song player and a paper card, and makes a notation from a
 * template on that card. The references are found once, when the stand is built, and put() then
 * hands a tune to both player and notation.
 */
#pragma once

#include "engine/Engine.h"
#include "engine/assets/Assets.h"
#include "engine/scene/SceneReader.h"
#include "engine/scene/Template.h"
#include "playalong/NotationController.h"

/// A notation on a white card, and a song player for it, in the active scene.
struct MusicStand {
    using TextAsset = Kelvaro::TextAsset;

    // The view is the name of a template under templates/notation, without its .json ending.
    explicit MusicStand(const std::string& view = "ScrollingNotation")
        : root(engine::world().adopt(
              engine::readTemplate(engine::parseJson(objects, "MusicStand"), "MusicStand"))),
          card(*root.child("Canvas/Card")),
          player(*root.getBelow<Kelvaro::MidiSeqKaraokeScript>()),
          notation(*engine::Template::load("templates/notation/" + view + ".json")
                        ->make(&card)
                        .get<Kelvaro::Notation::NotationController>()) {}

    /// "songs/lullaby": it is there after the next frame.
    void put(const std::string& tune) {
        // One name serves both files: "songs/lullaby" gives songs/lullaby.mid.bytes for the player
        // and songs/lullaby.mid.svg.txt for the notation.
        player.Initialize(engine::MidiSong::load(tune + ".mid.bytes"));
        notation.midiSeqKaraokeScript = &player;
        // Tracks are counted from 0, so this is the second one.
        notation.mainMidiTrackNr = 1;
        notation.setSvgFile(TextAsset::load(tune + ".mid.svg.txt"));
    }
    std::vector<Kelvaro::Notation::Note*> notes() const { return notation.notationData().FindNoteList(); }

    static constexpr const char* objects = R"({"name": "MusicStand", "children": [
        {"name": "Camera", "Camera": {"size": 5.4, "background": "#BFE6FB"}},
        {"name": "Player", "MidiSeqKaraokeScript": {"setInstrumentByTrackName": true, "useInstrumentTrack": true}},
        {"name": "Canvas", "Canvas": {}, "children": [
          {"name": "Paper", "Box": {"size": [1800, 560]}, "RoundedBox": {"cornerRadius": 48}},
          {"name": "Card", "Box": {"size": [1760, 440]}}]}]})";

    // Members are initialised in the order of these declarations. The root must come first,
    // because card and player are looked up in it, and the card before the notation, which is made
    // on it.
    engine::SceneObject &root, &card;
    Kelvaro::MidiSeqKaraokeScript& player;
    Kelvaro::Notation::NotationController& notation;
};
