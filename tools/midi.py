"""MIDI files. An event is (tick, bytes)."""
import struct


def variable_number(value):
    data = [value & 0x7F]
    while value := value >> 7:
        data.insert(0, value & 0x7F | 0x80)
    return bytes(data)


def meta(kind, data):
    return bytes([0xFF, kind]) + variable_number(len(data)) + data


def tempo(quarters_a_minute):
    return meta(0x51, round(60e6 / quarters_a_minute).to_bytes(3, 'big'))


def track(events, end):
    """Events of one tick keep their order."""
    data, before = b'', 0
    for tick, event in sorted(events, key=lambda timed: timed[0]) + [(end, meta(0x2F, b''))]:
        data += variable_number(tick - before) + event
        before = tick
    return b'MTrk' + struct.pack('>I', len(data)) + data


def file(tracks, end, quarter):
    """Of lists of events, with so many ticks to a quarter note."""
    header = b'MThd' + struct.pack('>IHHH', 6, len(tracks) > 1, len(tracks), quarter)
    return header + b''.join(track(events, end) for events in tracks)
