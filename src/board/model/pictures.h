// The pictures of what level files may bring; a level that needs one which isn't there can't be played.
#pragma once

struct Modifier;
struct Picture;

const Picture* pictureOfPiece(int type, int number);    // its kind, or a cookie's hit points
const Picture* pictureOfStatue(const Modifier& statue); // there is one for each size
