/*
 * Makes the move search available by handing its type to registerCommand.
 */
#include "app/registration.h"

#include "board/matching/search_matches_command.h"

void registerBoardMatching() { registerCommand<SearchMatchesCommand>(); }
