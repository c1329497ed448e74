% frame: /examples/jacket.frame jacket
% run: /NAME=jacket /FORCED-EXIT /COMMAND-FILE=/examples/jacket.cmd
