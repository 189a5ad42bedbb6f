#!/bin/bash
# Renders effects.txt and music/*.abc into a folder, as ogg at 44.1 kHz.
#   render.sh FOLDER    what has changed since the last time, in parallel
# Needs the Debian packages sox, libsox-fmt-base, abcmidi, fluidsynth and timgm6mb-soundfont.
set -euo pipefail
here=$(cd "$(dirname "$0")" && pwd)
font=${SOUNDFONT:-/usr/share/sounds/sf2/TimGM6mb.sf2}
[ -r "$font" ] || { echo "No soundfont at $font" >&2; exit 1; }
mkdir -p "$1"; out=$(cd "$1" && pwd); shift

# The text of each sound goes into wanted/, and on to made/ when the sound stands.
if [ $# -eq 0 ]; then
    rm -rf "$out/wanted"
    cmp -s "$here/render.sh" "$out/made/render.sh" || rm -rf "$out/made"
    mkdir -p "$out/made" "$out/wanted"
    cp "$here/render.sh" "$out/made"
    awk -v out="$out/wanted/" '/^[A-Z]/ {file = out $1} /^[^ A-Z]/ || !NF {file = ""} file {print > file}' \
        "$here/effects.txt"
    for piece in "$here"/music/*.abc; do cp "$piece" "$out/wanted/$(basename "$piece" .abc)"; done
    for old in $(comm -13 <(ls "$out/wanted") <(ls "$out/made")); do
        [ "$old" = render.sh ] || rm -f "$out/made/$old" "$out/$old.ogg"
    done
    changed=$(diff -rqN "$out/wanted" "$out/made" | sed -n "s|^Files $out/wanted/\(.*\) and .*|\1|p") || true
    sed '/^render.sh$/d; /^$/d' <<<"$changed" | xargs -r -P "$(nproc)" -n 1 bash "$0" "$out"
    exit
fi

# Loudness in dB of each class, as the ear and a phone's speaker weigh it:
# of effects at their loudest moment, of music on average.
declare -A loudness=([tap]=-27 [ui]=-26 [world]=-23 [hit]=-21 [note]=-21 [big]=-18 [far]=-14 [loop]=-14 [music]=-28 [rest]=-34)
# How finely each is encoded; the others with 3.
declare -A quality=([music]=2 [rest]=1)

measure() { sox "$1" -n "${@:3}" stats -w 0.1 2>&1 | awk -v k="$2" 'index($0, k) == 1 {print $4}'; }

# finish CLASS IN OUT: bring to the loudness of the class, but never above -1 dB, and encode
finish() {
    local value='RMS Pk dB'; [[ $1 == music || $1 == rest ]] && value='RMS lev dB'
    local level peak gain
    level=$(measure "$2" "$value" highpass 300 treble 4 1700 pad 0.6 0.3)
    peak=$(measure "$2" 'Pk lev dB')
    gain=$(awk "BEGIN{g=${loudness[$1]}-($level); m=-1-($peak); print g<m?g:m}")
    sox -R "$2" -C "${quality[$1]:-3}" "$3" gain "$gain"
}

synthesize() { fluidsynth -niq -C 0 -r 44100 -g 1 -O s24 -T wav -F "$2" "$font" "$1" >/dev/null 2>&1; }

effect() {
    local layers=() class='' first rest program tempo notes n=0
    while read -r first rest; do
        if [ -z "$class" ]; then class=${rest%% *}; continue; fi
        n=$((n + 1)); layers+=("$tmp/$n.wav")
        if [ "$first" = synth ]; then
            sox -V1 -R -r 44100 -n -b 32 -c 1 "$tmp/$n.wav" synth $rest
        elif [ "$first" != play ]; then
            echo "$1: a layer begins with synth or play, not with $first" >&2
            return 1
        else
            read -r program tempo notes <<<"${rest%% :*}"
            printf 'X:1\nL:1/8\nQ:1/4=%s\nK:C\n%%%%MIDI program %s\n%%%%MIDI chordattack 14\n%s z32|\n' \
                "$tempo" "$program" "$notes" >"$tmp/$n.abc"
            abc2midi "$tmp/$n.abc" -o "$tmp/$n.mid" >/dev/null
            synthesize "$tmp/$n.mid" "$tmp/raw.wav"
            local after=''; [[ $rest == *' : '* ]] && after=${rest#* : }
            sox -V1 -R "$tmp/raw.wav" -b 32 -c 1 "$tmp/$n.wav" gain -n -3 $after
        fi
    done <"$out/wanted/$1"
    [ $n -gt 1 ] && layers=(-m "${layers[@]}")
    local ends=(highpass 110 reverse silence 1 0.003 0.2% fade t 0.03 reverse fade t 0.0007)
    [ "$class" = loop ] && ends=()
    sox -R "${layers[@]}" -b 32 "$tmp/all.wav" gain -n -6 "${ends[@]}"
    finish "$class" "$tmp/all.wav" "$out/$1.ogg"
}

# A loop is cut after its last bar; what still rings then is laid over its beginning.
piece() {
    local abc=$here/music/$1.abc beats length
    abc2midi "$abc" -o "$tmp/a.mid" >/dev/null
    beats=$(midistats "$tmp/a.mid" | awk '$1 == "npulses" {print int($2 / 480)}')
    length=$(awk -F= -v b="$beats" '/^Q:1\/4/ {print b * 60 / $2} /^Q:3\/8/ {print b * 40 / $2}' "$abc")
    { cat "$abc"; printf 'V:1\nZ4|\n'; } >"$tmp/b.abc"
    abc2midi "$tmp/b.abc" -o "$tmp/b.mid" >/dev/null
    synthesize "$tmp/b.mid" "$tmp/b.wav"
    local class; class=$(sed -n 's/^N:\(once\|loop\) //p' "$abc")
    if grep -q '^N:once' "$abc"; then
        sox "$tmp/b.wav" "$tmp/all.wav" reverse silence 1 0.01 0.03% fade t 0.3 reverse
    else
        sox "$tmp/b.wav" "$tmp/body.wav" trim 0 "$length"
        sox "$tmp/b.wav" "$tmp/tail.wav" trim "$length"
        sox -m -v 1 "$tmp/body.wav" -v 1 "$tmp/tail.wav" "$tmp/all.wav"
    fi
    finish "${class:-music}" "$tmp/all.wav" "$out/$1.ogg"
}

set -E
trap 'echo "The sound $name cannot be made." >&2' ERR
for name in "$@"; do
    tmp=$(mktemp -d)
    if [ -e "$here/music/$name.abc" ]; then piece "$name"; else effect "$name"; fi
    rm -r "$tmp"
    mv "$out/wanted/$name" "$out/made/$name"
done
