#include "app/registration.h"

#include "board/matching/convert_and_explode_command.h"
#include "board/matching/search_matches_command.h"

void registerBoardMatching() {
    registerCommand<PConvertAndExplodeCommand>();
    registerCommand<SearchMatchesCommand>();
}
